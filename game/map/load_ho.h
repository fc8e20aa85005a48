// A place of the map that can be played, as a finger finds it.
#pragma once

#include <string>

#include "engine/scene/component.h"

// On the objects below the map's "CLICK".
class LoadHO : public Component {
public:
    std::string LevelName;  // "HO1"

    void BtnLoad();    // a tap
    void BtnLoadLo();  // its briefing, or the door if it is closed
};
