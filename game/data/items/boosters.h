// What boosters change while they run: all of it stands in one table, a row a booster, a column an effect.
// data/items/time_bonus.h starts and ends them.
#pragma once

#include <span>

namespace GameCoreData {

struct t_booster {
    int item_id = 0;
    float minutes = 0;

    // Shares that are added to what a level pays.
    float experience = 0, gold = 0;
    // Energy comes back this many times as fast; 0: as usual.
    float energy_speed = 0;
    // Tenths of its energy that a level costs; 0: all of them.
    int entry_tenths = 0;
    // Added to the chance to find charges: any, those for scenery, those for professions.
    float luck = 0, scenery_luck = 0, tool_luck = 0;
    // So many more charges for each one that is found.
    int more_scenery = 0, more_tools = 0;

    bool HelpsScenery() const { return luck > 0 || scenery_luck > 0 || more_scenery > 0; }
    bool HelpsTools() const { return luck > 0 || tool_luck > 0 || more_tools > 0; }
    bool ChangesLevels() const { return experience > 0 || gold > 0 || entry_tenths > 0; }
    int Flags() const;  // TIMEBONUSFLAG_...
};

// In the order in which the briefing shows those that run.
std::span<const t_booster> BoosterList();
const t_booster* BoosterFetch(int item_id);  // nullptr: it is no booster

// An effect of all boosters that run, added up: RunningBoosters(&t_booster::gold).
float RunningBoosters(float t_booster::*effect);
int RunningBoosters(int t_booster::*effect);

}  // namespace GameCoreData
