// Builds a template below this object, so that large parts of a scene can have files of their own. One that lies in
// a bundle that isn't there yet takes its place when that has come.
#pragma once

#include <string>

#include "engine/scene/component.h"

class TemplatePlace : public Component {
public:
    std::string path;  // "WndPrefabs/MAP&HUD"

    void Awake() override;
    void Update() override;

private:
    void Build();

    int place_ = 0;  // among the children
    uint64_t revision_ = 0;
    bool is_there_ = false;
};
