// Plays the sound of a place on the map: the AudioGameSource on the same object gets louder as the camera
// comes near. It is silent at night and while the map is covered.
#pragma once

#include "engine/scene/component.h"

class MapSoundController : public Component {
public:
    void Update() override;
};
