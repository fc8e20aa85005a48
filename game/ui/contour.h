// A glowing outline around a picture: it is chosen, or pointed out.
#pragma once

#include "engine/scene/component.h"

class ShaderControlContourOnOff : public Component {
public:
    void SetOn(bool on);
    void DoFlash();  // it was taken
};
