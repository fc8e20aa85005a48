// The flags of the factions on the map. One that the player holds flies by day, and pays now and then.
#pragma once

#include "game/map/feature.h"

class MapFlags : public MapFeature {
public:
    using MapFeature::MapFeature;

    void UpdateWidgets() const;
    static double BtnFlagTimeToNextReward(int faction_id);  // seconds; 0: it pays now
};
