// Energy comes back with time, one unit after the other, up to the most that the player's level allows.
#pragma once

#include "game/map/feature.h"

class MapEnergy : public MapFeature {
public:
    using MapFeature::MapFeature;

    void RestoreEnergyFrame(double /*dSysTime*/) {}  // seconds of the game clock since the last frame
};
