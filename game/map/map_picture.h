// The map is too large to be sharp and whole in memory. A coarse picture of all of it is always there; its
// fine tiles lie over that while the player is near enough to tell the difference, and come into memory when
// they are seen.
#pragma once

#include "engine/scene/component.h"

// On the map, or on whatever is scaled with it.
class MapPicture : public Component {
public:
    Object fine;  // the tiles

    void Awake() override { Update(); }
    void Update() override;
};
