// The map's picture is too large to keep in memory at full sharpness. A coarse picture of the whole map is
// always loaded; sharp tiles are drawn over it while the camera is close, and are loaded when they come into
// view.
#pragma once

#include "engine/scene/component.h"

// The component on the map, or on any object that is scaled with it.
class MapPicture : public Component {
public:
    Object fine;  // the parent of the sharp tiles

    void Awake() override { Update(); }
    void Update() override;
};
