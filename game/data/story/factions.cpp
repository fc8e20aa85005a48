#include "game/data/story/factions.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "game/data/items/items.h"
#include "game/data/places/locations.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

namespace {

// A faction's level, and its points within the next one.
struct Standing {
    int level = 0;
    int points = 0;
};
Standing StandingOf(int faction_id) {
    const t_resfactionsdata* faction = FactionsGet(faction_id);
    if (!faction) return {};
    Standing standing{0, FactionLevel[faction_id]};
    for (const t_resfactionsdata_level& level : faction->level) {
        if (standing.points < level.points_to_next_rank) return standing;
        standing.points -= level.points_to_next_rank;
        ++standing.level;
    }
    return {standing.level, 0};
}

t_resfactionsdata_flagrank ReadFlagRank(Element row) {
    t_resfactionsdata_flagrank rank{NeedInt(row, "ID"), NeedInt(row, "time"), {}};
    for (const Element slot : row.children()) {
        const std::string_view name = slot.name();
        if (name == "ItemReward") {
            rank.reward_item_lst.push_back({{{NeedInt(slot, "ID"), NeedInt(slot, "count")}}});
        } else if (name == "RandomReward") {
            rank.reward_item_lst.push_back({NeedItems(slot)});
        }
    }
    return rank;
}

}  // namespace

void LoadXmlFactions() {
    FactionsData.emplace();
    Table("BundleXMLShort/Factions/factions_data").Each("Faction", [](Element row) {
        t_resfactionsdata faction;
        faction.faction_id = XMLReadInt(row, "id");
        if (faction.faction_id < 0 || faction.faction_id > kFactions) throw BadRow{row, "id"};
        for (const Element level : row.children("Level")) {
            faction.level.push_back(
                {NeedInt(level, "id"), NeedInt(level, "points_to_next_rank"), NeedItems(level)});
            if (faction.level.back().points_to_next_rank < 0) throw BadRow{level, "points_to_next_rank"};
        }
        for (const Element rank : row.child("Flag").children("Rank")) {
            faction.flagrank.push_back(ReadFlagRank(rank));
        }
        FactionsData->push_back(std::move(faction));
    });
}

const t_resfactionsdata* FactionsGet(int faction_id) {
    if (!FactionsData) LoadXmlFactions();
    return Lookup(*FactionsData, &t_resfactionsdata::faction_id, faction_id);
}

void FactionLevelAdd(int faction_id, int points) {
    if (faction_id < 1 || faction_id > kFactions) return;
    const int before = FactionLevelGet(faction_id);
    FactionLevel[faction_id] = AddCounts(FactionLevel[faction_id], points);
    const int now = FactionLevelGet(faction_id);
    if (now <= before) return;
    lstFactionRankUp.insert(lstFactionRankUp.end(), now - before, faction_id);
    FactionUnlockReputationReached(faction_id, now);
}

void FactionLevelSet(int faction_id, int reputation_level) {
    if (!FactionsGet(faction_id)) return;
    FactionLevel[faction_id] = 0;
    for (int level = 0; level < reputation_level; ++level) {
        FactionLevel[faction_id] = AddCounts(FactionLevel[faction_id], FactionLevelGetGap(faction_id, level));
    }
    FactionUnlockReputationReached(faction_id, reputation_level);
}

void FactionLevelSetAlmostMax(int faction_id, int reputation_level) {
    if (!FactionsGet(faction_id)) return;
    FactionLevelSet(faction_id, reputation_level);
    --FactionLevel[faction_id];
}

int FactionLevelGet(int faction_id) { return StandingOf(faction_id).level; }
int FactionLevelGetPoints(int faction_id) { return StandingOf(faction_id).points; }

int FactionLevelGetGap(int faction_id, int level_id) {
    const t_resfactionsdata* faction = FactionsGet(faction_id);
    if (!faction || level_id < 0 || level_id >= static_cast<int>(faction->level.size())) return 1000;
    return faction->level[level_id].points_to_next_rank;
}

float FactionLevelGetPointsK(int faction_id) {
    const Standing standing = StandingOf(faction_id);
    if (standing.points == 0) return 0;
    return static_cast<float>(standing.points) /
           static_cast<float>(FactionLevelGetGap(faction_id, standing.level));
}

std::string FactionLevelGetImageName(int faction_id) {
    return Text::Cat("Factions/icon", faction_id, "_", std::min(FactionLevelGet(faction_id), kTopRank));
}

const std::vector<t_invitem>* FactionsRewardGet(int faction_id, int level_id) {
    const t_resfactionsdata* faction = FactionsGet(faction_id);
    if (!faction) return nullptr;
    const auto* level = Lookup(faction->level, &t_resfactionsdata_level::level_id, level_id);
    return level ? &level->item : nullptr;
}

std::optional<FactionRankUp> FactionRankUpTake() {
    if (lstFactionRankUp.empty()) return {};
    const int faction_id = lstFactionRankUp.front();
    lstFactionRankUp.erase(lstFactionRankUp.begin());
    const auto later = static_cast<int>(std::ranges::count(lstFactionRankUp, faction_id));
    return FactionRankUp{faction_id, FactionLevelGet(faction_id) - later};
}

void FactionUnlockReputationReached(int faction_id, int reputation_level) {
    if (reputation_level == 3) FactionUnlockOrderList[faction_id].push_back(FactionUnlockOrder++);
}

int FactionUnlockGetOrderByFaction(int faction_id) {
    const std::vector<int>& orders = FactionUnlockOrderList[faction_id];
    return orders.empty() ? 0 : orders.back();
}

int GetFactionLocationUnlockedCount() { return static_cast<int>(lstFactionOrderLocID.size()); }

int KeyOfFactionLocation(int location_id) {
    const t_reshoitem* home = HOItemFetch(location_id);
    const t_reshopassitem* first = home ? home->GetPass(1) : nullptr;
    for (const t_reshoIDCNT& need : first ? first->ItemReq : std::vector<t_reshoIDCNT>()) {
        if (IsFactionKey(need.ID)) return need.ID;
    }
    return 0;
}

int FlagRankGet(int faction_id) { return FactionLevelGet(faction_id); }

const t_resfactionsdata_flagrank* FlagGetRankData(int faction_id, int rank_id) {
    const t_resfactionsdata* faction = FactionsGet(faction_id);
    return faction ? Lookup(faction->flagrank, &t_resfactionsdata_flagrank::rank_id, rank_id) : nullptr;
}

std::vector<t_invitem_rnd> FlagGetReward(int faction_id) {
    const t_resfactionsdata_flagrank* rank = FlagGetRankData(faction_id, FlagRankGet(faction_id));
    return rank ? rank->reward_item_lst : std::vector<t_invitem_rnd>();
}

}  // namespace GameCoreData
