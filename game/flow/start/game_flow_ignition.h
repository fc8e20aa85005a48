// Makes the picture of the start fill the screen. It is a square: wide screens show the middle of it as it
// is, upright ones need it as high as they are.
#pragma once

#include "engine/scene/component.h"

class GameFlowIgnition : public Component {
public:
    void FixScale();

    void Awake() override { FixScale(); }
    void OnScreenChanged() override { FixScale(); }
};
