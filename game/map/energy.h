// Energy comes back by itself, a unit at a time, up to the maximum of the player's level. Time away counts,
// and while an energy booster runs time counts for more.
#pragma once

#include <optional>

#include "game/data/time_bonus.h"
#include "game/map/feature.h"

class MapEnergy : public MapFeature {
public:
    using MapFeature::MapFeature;

    static constexpr double EnergyUpTimeMax = 120;  // seconds a unit

    void RestoreEnergyFrame(double dSysTime);             // so many seconds have passed on the game clock
    double GetEnergyUpTimeMax() const;                    // with the player's perks
    double GetNextEnergyUpTime() const;                   // seconds until the next unit
    double GetNextEnergyReqAmount(int req_energy) const;  // until there are so many

private:
    void ShowTimer();

    double unsaved_ = 0;                // brought back, but not saved yet
    std::optional<int> shown_seconds_;  // on the timer; -1: the energy is full
};

// The rules, on plain values.
namespace EnergyRules {

// How many seconds the last `seconds` before `now` count for.
double Credited(double now, double seconds, const std::optional<GameCoreData::t_time_bonus_data>& booster,
                bool has_perk);

struct Restored {
    int units = 0;
    double countdown = 0;  // to the next unit; what it was when the energy is full
};
Restored Restore(int energy, int max_energy, double countdown, double seconds, double seconds_a_unit);

}  // namespace EnergyRules
