// A location on the map that opens by a tap.
#pragma once

#include <string>

#include "engine/scene/component.h"

// The component on the objects below the map's "CLICK".
class LoadHO : public Component {
public:
    std::string LevelName;  // "HO1"

    void BtnLoad();    // a tap
    void BtnLoadLo();  // opens the location's briefing, or its door while it is closed
};
