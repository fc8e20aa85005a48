// Builds a template below this object, so that large parts of a scene can have files of their own.
#pragma once

#include <string>

#include "engine/scene/component.h"

class TemplatePlace : public Component {
public:
    std::string path;  // "WndPrefabs/MAP&HUD"

    void Awake() override;
};
