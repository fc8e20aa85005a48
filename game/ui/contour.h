// A glowing outline around a picture that is selected or hinted at.
#pragma once

#include "engine/scene/component.h"

class ShaderControlContourOnOff : public Component {
public:
    void SetOn(bool on);
    void DoFlash();  // called when the player has taken the object
};
