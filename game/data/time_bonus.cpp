#include "game/data/time_bonus.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "engine/base/text.h"
#include "game/data/inventory.h"
#include "game/data/report_event.h"
#include "game/data/services.h"

namespace GameCoreData {

namespace {

constexpr t_invitem kPotions[] = {{2000, 30}, {2001, 50}, {2002, 100}, {2003, 150}, {2004, 250}};

constexpr int kExp = TIMEBONUSFLAG_EXP;
constexpr int kLuck = TIMEBONUSFLAG_LUCK;
constexpr int kMoreGold = TIMEBONUSFLAG_GOLD;
constexpr int kRecovery = TIMEBONUSFLAG_ENERGY;
constexpr int kCheaper = TIMEBONUSFLAG_ENTER_ENERGY;
constexpr int kSceneryLuck = TIMEBONUSFLAG_LUCK_SCENERY_CHARGES | kExp;
constexpr int kSceneryCharges = TIMEBONUSFLAG_MULT_SCENERY_CHARGES | kMoreGold;
constexpr int kProfLuck = TIMEBONUSFLAG_LUCK_PROF_CHARGES | kExp;
constexpr int kProfCharges = TIMEBONUSFLAG_MULT_PROF_CHARGES | kMoreGold;

constexpr float kDay = 24 * 60;

struct Booster {
    int item_id;
    float minutes;
    int flags;
};
constexpr Booster kBoosters[] = {
    {4001, 40, kExp},
    {4002, kEndless, 0},
    {4003, 90, kExp},
    {4100, 30, kLuck},
    {4102, 120, kLuck},
    {4200, 30, 0},
    {4201, 30, 0},
    {4300, 40, kMoreGold},
    {4302, 90, kMoreGold},
    {4400, 30, kCheaper},
    {4401, 30, kRecovery},
    {4402, 60, kCheaper},
    {4403, 90, kRecovery},
    {7004, 60, kSceneryLuck},
    {7006, 60, kSceneryLuck},
    {7007, 60, kSceneryLuck},
    {7104, 60, kSceneryCharges},
    {7105, 60, kSceneryCharges},
    {7106, 60, kSceneryCharges},
    {7204, 60, kProfLuck},
    {7206, 60, kProfLuck},
    {7207, 60, kProfLuck},
    {7304, 60, kProfCharges},
    {7305, 60, kProfCharges},
    {7306, 60, kProfCharges},
    {7404, 60, kRecovery | kExp},
    {7405, 60, kRecovery | kExp},
    {7504, 60, kCheaper | kMoreGold},
    {7505, 60, kCheaper | kMoreGold},
    {7506, 60, kCheaper | kMoreGold},
    {7900, kDay, kMoreGold | kExp},
    {7901, kDay, kRecovery | kMoreGold},
    {7902, kDay, kRecovery | kExp},
    {7903, kDay, kMoreGold | kExp},
    {7904, kDay, kRecovery | kMoreGold},
    {7905, kDay, kRecovery | kExp},
    {7906, kDay, kMoreGold | kExp},
    {7907, kDay, kRecovery | kMoreGold},
    {7908, kDay, kRecovery | kExp},
    {7909, kDay, kMoreGold | kExp},
    {7910, kDay, kRecovery | kMoreGold},
    {7911, kDay, kRecovery | kExp},
    {7912, kDay, kMoreGold | kExp},
};

const Booster* FindBooster(int item_id) { return Lookup(kBoosters, &Booster::item_id, item_id); }

template <class Match>
std::optional<t_time_bonus_data> First(Match match) {
    const auto bonus = std::ranges::find_if(lstTimeBonus, match);
    if (bonus == lstTimeBonus.end()) return {};
    return *bonus;
}

void ReportTalisman(const t_time_bonus_data& bonus, bool running) {
    if (bonus.kind != TIMEBONUS_MEDALION_BONUS) return;
    ZevroReportEvent("ce_retention_talisman").AddBool(running).Send();
}

}  // namespace

bool InvUse(int item_id, int count) {
    if (const int energy = InvGetEnergyPoints(item_id)) {
        InvAdd(kEnergy, count * energy);
        EnergyWasOnceUsed = true;
        return true;
    }
    const Booster* booster = FindBooster(item_id);
    if (booster) TimeBonusAdd(TIMEBONUS_BOOSTER, item_id, booster->minutes);
    return booster;
}

int InvGetEnergyPoints(int item_id) {
    const t_invitem* potion = Lookup(kPotions, &t_invitem::id, item_id);
    return potion ? potion->count : 0;
}

void TimeBonusAdd(int kind, int item_id, float minutes) {
    DbgLog(Text::Cat("TimeBonusAdd kind ", kind, ", item ", item_id, ", ", minutes, " minutes"));
    const int flags = GetTimeBonusBoosterFlagsByItemID(item_id);
    const auto conflicts = [&](const t_time_bonus_data& other) {
        if (other.kind != kind) return false;
        return kind != TIMEBONUS_BOOSTER || (GetTimeBonusBoosterFlagsByItemID(other.item_id) & flags) != 0;
    };
    const t_time_bonus_data bonus{kind, item_id, GetSysCurTime(), minutes * 60};
    const auto last = std::find_if(lstTimeBonus.rbegin(), lstTimeBonus.rend(), conflicts);
    if (last == lstTimeBonus.rend()) {
        lstTimeBonus.push_back(bonus);
    } else {
        *last = bonus;
    }
    ReportTalisman(bonus, true);
    if (kind != TIMEBONUS_BOOSTER) return;
    // Removes the other conflicting boosters, except those with exactly the same flags.
    std::erase_if(lstTimeBonus, [&](const t_time_bonus_data& other) {
        return conflicts(other) && GetTimeBonusBoosterFlagsByItemID(other.item_id) != flags;
    });
}

void TimeBonusRemove(const t_time_bonus_data& bonus) {
    const t_time_bonus_data ended = bonus;  // a copy, because `bonus` may be an element of the list
    DbgLog(Text::Cat("TimeBonusRemove kind ", ended.kind, ", item ", ended.item_id));
    ReportTalisman(ended, false);
    const auto found = std::ranges::find(lstTimeBonus, ended);
    if (found != lstTimeBonus.end()) lstTimeBonus.erase(found);
}

int GetTimeBonusBoosterFlagsByItemID(int item_id) {
    const Booster* booster = FindBooster(item_id);
    return booster ? booster->flags : 0;
}

std::optional<t_time_bonus_data> TimeBonusGetByFlag(int search_flag) {
    return First([&](const t_time_bonus_data& bonus) {
        return (GetTimeBonusBoosterFlagsByItemID(bonus.item_id) & search_flag) != 0;
    });
}
std::optional<t_time_bonus_data> TimeBonusGetByKind(int kind) {
    return First([&](const t_time_bonus_data& bonus) { return bonus.kind == kind; });
}
std::optional<t_time_bonus_data> TimeBonusGetByItemID(int item_id) {
    return First([&](const t_time_bonus_data& bonus) { return bonus.item_id == item_id; });
}

}  // namespace GameCoreData
