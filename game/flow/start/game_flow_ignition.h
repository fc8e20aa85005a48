// Scales the square start picture to fill the screen. Landscape screens show its middle part; on portrait
// screens it is as high as the screen.
#pragma once

#include "engine/scene/component.h"

class GameFlowIgnition : public Component {
public:
    void FixScale();

    void Awake() override { FixScale(); }
    void OnScreenChanged() override { FixScale(); }
};
