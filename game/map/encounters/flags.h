// The factions' flags on the map. Each flag that the player owns flies by day and pays a reward from time to
// time.
#pragma once

#include "game/map/feature.h"

class MapFlags : public MapFeature {
public:
    using MapFeature::MapFeature;

    void Step();  // every frame
    void UpdateWidgets() const;
    // A tap on a flag: pays its reward, or shows how long it still takes. `force`: even if the map is
    // covered.
    void BtnFlag(int faction_id, bool force);
    static double BtnFlagTimeToNextReward(int faction_id);  // seconds; 0: the reward is ready

private:
    float next_look_ = 0;  // seconds until the next check for ready rewards
};
