// Stands in a scene for a template, which is built below it. Large parts of a scene are files of their own.
#pragma once

#include <string>

#include "engine/scene/component.h"

class TemplatePlace : public Component {
public:
    std::string path;  // "WndPrefabs/MAP&HUD"

    void Awake() override;
};
