// The flags of the factions on the map. One that the player holds flies by day, and pays now and then.
#pragma once

#include "game/map/feature.h"

class MapFlags : public MapFeature {
public:
    using MapFeature::MapFeature;

    void Step();  // every frame
    void UpdateWidgets() const;
    // A tap on one: its presents, or how long they still grow. A forced one asks nobody whether the map is
    // free.
    void BtnFlag(int faction_id, bool force);
    static double BtnFlagTimeToNextReward(int faction_id);  // seconds; 0: it pays now

private:
    float next_look_ = 0;  // seconds until one may have become ripe
};
