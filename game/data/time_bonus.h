// Using an item, and everything that runs for a time: boosters, live events and deals. The list only records
// starts: whoever shows or applies a kind compares it with the game clock and removes what has ended.
#pragma once

#include <optional>
#include <vector>

namespace GameCoreData {

enum TimeBonusKind {
    TIMEBONUS_NONE = 0,
    TIMEBONUS_BOOSTER = 1,
    TIMEBONUS_AUCTION_PRICE_60 = 5,
    TIMEBONUS_MASQUERADE = 6,
    TIMEBONUS_LOTTERY = 8,
    TIMEBONUS_LOADING = 9,
    TIMEBONUS_BATTLEPASS = 10,
    TIMEBONUS_MEDALION_BONUS = 11,
    TIMEBONUS_CHESTDEAL = 12,
    TIMEBONUS_FIRSTMONETIZATIONDEAL = 13,
    TIMEBONUS_KINGPATENT = 14,
    TIMEBONUS_MMG = 15,
    TIMEBONUS_DEAL0 = 32,  // and one for each further deal, up to
    TIMEBONUS_DEAL16 = 48
};

struct t_time_bonus_data {
    int kind = 0;
    int item_id = 0;        // what started it
    double time_start = 0;  // seconds on the game clock
    double time_len = 0;

    bool IsEndless() const { return time_len > 1e9; }  // no clock counts it down
    friend bool operator==(const t_time_bonus_data&, const t_time_bonus_data&) = default;
};

// What a booster boosts. Two boosters with a bit in common don't run side by side.
inline constexpr int TIMEBONUSFLAG_EXP = 1;
inline constexpr int TIMEBONUSFLAG_LUCK = 2;  // charges drop more often
inline constexpr int TIMEBONUSFLAG_GOLD = 4;
inline constexpr int TIMEBONUSFLAG_ENERGY = 8;  // comes back faster
inline constexpr int TIMEBONUSFLAG_LUCK_SCENERY_CHARGES = 16;
inline constexpr int TIMEBONUSFLAG_MULT_SCENERY_CHARGES = 32;
inline constexpr int TIMEBONUSFLAG_LUCK_PROF_CHARGES = 64;
inline constexpr int TIMEBONUSFLAG_MULT_PROF_CHARGES = 128;
inline constexpr int TIMEBONUSFLAG_ENTER_ENERGY = 256;  // levels cost less

inline std::vector<t_time_bonus_data> lstTimeBonus;

// Drinks a potion or starts a booster. False: the item is nothing to use here. The caller takes it from the
// inventory.
bool InvUse(int item_id, int count);
int InvGetEnergyPoints(int item_id);  // of one potion
inline bool EnergyWasOnceUsed = false;

inline constexpr float kEndless = 1e10f;                  // minutes
void TimeBonusAdd(int kind, int item_id, float minutes);  // replaces what it conflicts with
void TimeBonusRemove(const t_time_bonus_data& bonus);
int GetTimeBonusBoosterFlagsByItemID(int item_id);

// The first one in the list, ended or not.
std::optional<t_time_bonus_data> TimeBonusGetByFlag(int search_flag);
std::optional<t_time_bonus_data> TimeBonusGetByKind(int kind);
std::optional<t_time_bonus_data> TimeBonusGetByItemID(int item_id);

// Live events stand in the same list, each known by its item.
inline const std::vector<t_time_bonus_data>& EventGetActiveList() { return lstTimeBonus; }
inline bool EventIsActive(int ID) { return TimeBonusGetByItemID(ID).has_value(); }
inline void EventRemove(int ID) {
    if (const auto event = TimeBonusGetByItemID(ID)) TimeBonusRemove(*event);
}

}  // namespace GameCoreData
