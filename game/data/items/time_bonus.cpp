#include "game/data/items/time_bonus.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "engine/base/text.h"
#include "game/data/items/boosters.h"
#include "game/data/items/inventory.h"
#include "game/data/report_event.h"
#include "game/data/services.h"

namespace GameCoreData {

namespace {

constexpr t_invitem kPotions[] = {{2000, 30}, {2001, 50}, {2002, 100}, {2003, 150}, {2004, 250}};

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
    const t_booster* booster = BoosterFetch(item_id);
    if (booster) TimeBonusAdd(TIMEBONUS_BOOSTER, item_id, booster->minutes);
    return booster;
}

int InvGetEnergyPoints(int item_id) {
    const t_invitem* potion = Lookup(kPotions, &t_invitem::id, item_id);
    return potion ? potion->count : 0;
}

bool HasPotions() {
    return std::ranges::any_of(kPotions, [](const t_invitem& potion) { return InvCheck(potion.id, 1); });
}

void TimeBonusAdd(TimeBonusKind kind, int item_id, float minutes) {
    DbgLog(Text::Cat("TimeBonusAdd kind ", int{kind}, ", item ", item_id, ", ", minutes, " minutes"));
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
    DbgLog(Text::Cat("TimeBonusRemove kind ", int{ended.kind}, ", item ", ended.item_id));
    ReportTalisman(ended, false);
    const auto found = std::ranges::find(lstTimeBonus, ended);
    if (found != lstTimeBonus.end()) lstTimeBonus.erase(found);
}

int GetTimeBonusBoosterFlagsByItemID(int item_id) {
    const t_booster* booster = BoosterFetch(item_id);
    return booster ? booster->Flags() : 0;
}

std::optional<t_time_bonus_data> TimeBonusGetByFlag(int search_flag) {
    return First([&](const t_time_bonus_data& bonus) {
        return (GetTimeBonusBoosterFlagsByItemID(bonus.item_id) & search_flag) != 0;
    });
}
std::optional<t_time_bonus_data> TimeBonusGetByKind(TimeBonusKind kind) {
    return First([&](const t_time_bonus_data& bonus) { return bonus.kind == kind; });
}
std::optional<t_time_bonus_data> TimeBonusGetBooster(int item_id) {
    return First([&](const t_time_bonus_data& bonus) {
        return bonus.kind == TIMEBONUS_BOOSTER && bonus.item_id == item_id;
    });
}

int64_t GetEventRemainTime(const t_time_bonus_data& bonus) {
    return std::max<int64_t>(static_cast<int64_t>(bonus.End() - GetSysCurTime()), 0);
}

}  // namespace GameCoreData
