// Gives a place on the map its sound: the AudioGameSource on the same object swells as the player comes near.
// It rests at night, and while something covers the map.
#pragma once

#include "engine/scene/component.h"

class MapSoundController : public Component {
public:
    void Update() override;
};
