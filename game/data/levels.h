// The player's level: it follows from the experience total through the table of levels.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace GameCoreData {

struct t_levelup_data {
    int64_t exp_points = 0;  // the experience total at which this level ends
    int gold_coins = 0;      // paid for reaching the level
    int crystals = 0;
    int max_energy = 0;
};

inline constexpr int64_t kMostExperience = 1000000000000000;
inline int64_t Exp = 0;
inline int ExpLevel = 1;             // follows Exp, see ExpLevelRecalc
inline int ExpLevelPaid = 0;         // the last level whose reward was paid; 0: not recorded
inline bool UseOldExpTable = false;  // the player began when levels were shorter and keeps them

inline std::optional<std::vector<t_levelup_data>> ExpLevelTable;  // level 1 first
void ExpTableFill();
void ExpTableReset();  // the next question reads the table again

int ExpLevelGet();
int ExpLevelCalc(int64_t exp_points);  // levels end where the table ends
void ExpLevelRecalc();
const t_levelup_data* ExpLevelGetData(int level_id);

// The experience totals between which a level lies.
int64_t ExpLevelGetForPrev(int cur_level);
int64_t ExpLevelGetForPrev();
int64_t ExpLevelGetForNext(int cur_level);
int64_t ExpLevelGetForNext();
int ExpLevelGetPercent(int64_t exp_points);  // the way through its level; 100 where the table ends

// What all levels gained since the last call bring: one large reward can pass several.
struct LevelReward {
    int gold_coins = 0;
    int crystals = 0;
    int more_energy = 0;  // that the player can have
};

LevelReward ExpLevelTakeReward();

std::string ExpLevelGetShort(int exp);  // "2.3M" above a million

}  // namespace GameCoreData
