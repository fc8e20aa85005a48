#include "game/data/places/location_rules.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "game/data/ids/item_ids.h"
#include "game/data/items/inventory.h"
#include "game/data/places/passes.h"
#include "game/data/player/levels.h"
#include "game/data/story/factions.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

namespace {

// The number of things that a play asks for, used as both minimum and maximum.
struct Count {
    const char* attribute;
    int t_reshopassitem::*min;
    int t_reshopassitem::*max;
};
constexpr Count kCounts[] = {
    {"text_count", &t_reshopassitem::min_item_cnt, &t_reshopassitem::max_item_cnt},
    {"sil_count", &t_reshopassitem::min_sil_cnt, &t_reshopassitem::max_sil_cnt},
    {"textrev_count", &t_reshopassitem::min_trev_cnt, &t_reshopassitem::max_trev_cnt},
    {"pairs_count", &t_reshopassitem::min_pair_cnt, &t_reshopassitem::max_pair_cnt},
    {"night_count", &t_reshopassitem::min_night_cnt, &t_reshopassitem::max_night_cnt},
    {"past_count", &t_reshopassitem::min_past_cnt, &t_reshopassitem::max_past_cnt},
    {"abra_count", &t_reshopassitem::min_abracodabra_cnt, &t_reshopassitem::max_abracodabra_cnt},
    {"mirror_count", &t_reshopassitem::min_mirror_cnt, &t_reshopassitem::max_mirror_cnt},
    {"atime_count", &t_reshopassitem::min_atimer_cnt, &t_reshopassitem::max_atimer_cnt},
    {"misslett_count", &t_reshopassitem::min_misslett, &t_reshopassitem::max_misslett},
    {"hallucin_count", &t_reshopassitem::min_hallucin, &t_reshopassitem::max_hallucin},
    {"inverted_count", &t_reshopassitem::min_inverted, &t_reshopassitem::max_inverted},
};
constexpr Count kNightCounts[] = {
    {"text_underworld_count", &t_reshopassitem::min_item_cnt, &t_reshopassitem::max_item_cnt},
    {"sil_underworld_count", &t_reshopassitem::min_sil_cnt, &t_reshopassitem::max_sil_cnt},
};

constexpr int kByDay = 1, kAtNight = 2;

// The location that the row's parent names: by id, or as the n-th faction location that the player unlocked.
t_reshoitem* FindFor(Element parent) {
    const std::string_view name = parent.name();
    if (name == "Location") return HOItemFetch(XMLReadInt(parent, "level_id"));
    if (name != "FactionLocation") return nullptr;
    const int order = XMLReadInt(parent, "Order");
    if (order < 1 || order > static_cast<int>(lstFactionOrderLocID.size())) return nullptr;
    return HOItemFetch(lstFactionOrderLocID[order - 1]);
}

struct Pass {
    t_reshopassitem& day;
    t_reshopassitem& night;
};
Pass NeedPass(t_reshoitem& location, Element row) {
    const int id = NeedInt(row, "mastery_id");
    if (!location.GetPass(id)) throw BadRow{row, "mastery_id"};
    return {*location.pass[id - 1], *location.night_pass[id - 1]};
}

void SetDropCount(t_reshopassitem& pass, int item_id, int daynight, int count) {
    for (const auto& drop : pass.fallitem) {
        if (drop->ID != item_id || drop->daynight != daynight) continue;
        drop->count = count;
        return;
    }
}

void ReadMastery(Element row) {
    t_reshoitem* location = FindFor(row.parent());
    if (!location) return;
    const auto [day, night] = NeedPass(*location, row);
    const auto entry = [&](int item_id, const char* attribute, int daynight) {
        return t_reshoIDCNT{item_id, XMLReadInt(row, attribute), daynight};
    };
    day.ItemReq = {entry(kEnergy, "d_energy_cost", kByDay),
                   entry(ItemID::kCandles, "n_candle_cost", kAtNight)};
    day.ItemReward = {entry(kExperience, "d_reward_exp", kByDay), entry(kGold, "d_reward_gold", kByDay),
                      entry(kGold, "n_reward_gold", kAtNight), entry(kEnergy, "n_reward_energy", kAtNight)};
    night.ItemReq = day.ItemReq;
    night.ItemReward = day.ItemReward;
    SetDropCount(day, kEnergy, kByDay, XMLReadInt(row, "d_reward_energy"));
    SetDropCount(day, kExperience, kAtNight, XMLReadInt(row, "n_reward_exp"));

    day.count2play = std::max(XMLReadInt(row, "d_count2play"), 0);
    for (const Count& count : kCounts) {
        day.*count.min = day.*count.max = night.*count.min = night.*count.max =
                                                                 XMLReadInt(row, count.attribute);
    }
    for (const Count& count : kNightCounts) {
        night.*count.min = night.*count.max = XMLReadInt(row, count.attribute);
    }
}

// Adds the keys that faction locations also cost. Running it again doesn't add them twice.
void LoadXmlHOFactionKeys() {
    Table("BundleXMLShort/HO/ho_faction_keys").Each("Mastery", [](Element row) {
        t_reshoitem* location = HOItemFetch(NeedInt(row.parent(), "loc_id"));
        if (!location) return;
        const int key_id = NeedInt(row.parent(), "key_id");
        const auto [day, night] = NeedPass(*location, row);
        std::erase_if(day.ItemReq, [&](const t_reshoIDCNT& entry) { return entry.ID == key_id; });
        day.ItemReqAdd({key_id, NeedInt(row, "day_count"), kByDay});
        day.ItemReqAdd({key_id, NeedInt(row, "night_count"), kAtNight});
        night.ItemReq = day.ItemReq;
    });
}

HOGameMode ModeByName(std::string_view name) {
    constexpr std::string_view kNames[kGameModes] = {"Text",  "Pairs",       "Silhuette",   "Past",
                                                     "Night", "Abracadabra", "TextReverse", "Mirror"};
    const auto found = std::find(std::begin(kNames), std::end(kNames), name);
    return found == std::end(kNames) ? HOGameMode::TEXT : static_cast<HOGameMode>(found - std::begin(kNames));
}

}  // namespace

void LoadXmlHODataParams() {
    if (!dicHOData) {
        LoadXmlHOData();  // it calls this function again
        return;
    }
    const Table table("BundleXMLShort/HO/ho_params");
    table.Each("Location", [](Element row) {
        if (t_reshoitem* location = HOItemFetch(XMLReadInt(row, "level_id"))) {
            location->ReqLevel = XMLReadInt(row, "level_unlock");
        }
    });
    table.Each("Mastery", ReadMastery);
    LoadXmlHOFactionKeys();
}

void LoadXmlHOMasteryModes() {
    GameMode2MasteryLevelList.emplace();
    Table("BundleXMLShort/HO/ho_mode").Each("Player", [](Element row) {
        const Element mode = row.parent();
        t_xmlhomasterylevel level;
        level.is_night = NeedInt(mode, "is_night") > 0;
        level.player_level = NeedInt(row, "Level");
        for (const Element part : row.children("Mastery")) {
            const int pass = NeedInt(part, "Level");
            if (pass < 0 || pass >= t_xmlhomasterylevel::kPasses) throw BadRow{part, "Level"};
            constexpr double kGreatest = 1000;  // only the proportions matter
            level.ModeProbability[pass] =
                static_cast<int>(std::clamp(NeedReal(part, "P"), 0.0, kGreatest) * 100);
        }
        (*GameMode2MasteryLevelList)[ModeByName(NeedText(mode, "Name"))].push_back(level);
    });
}

int HOGameModeGetProbability(HOGameMode mode, int pass) {
    if (!GameMode2MasteryLevelList) LoadXmlHOMasteryModes();
    const std::vector<t_xmlhomasterylevel>* rows = Lookup(*GameMode2MasteryLevelList, mode);
    if (!rows || pass < 0 || pass >= t_xmlhomasterylevel::kPasses) return 0;
    const int player_level = ExpLevelGet();
    int weight = 0;
    for (const t_xmlhomasterylevel& row : *rows) {
        if (row.is_night == NightMode && row.player_level <= player_level) weight = row.ModeProbability[pass];
    }
    return weight;
}

void LoadXmlHOUnlock() {
    lstHOUnlockLevel.emplace();
    lstHOFactionBadges.emplace();
    const Table table("BundleXMLShort/HO/ho_unlock");
    table.Each("Location", [](Element row) {
        lstHOUnlockLevel->push_back({NeedInt(row, "ID"), NeedInt(row, "PlayerLevel"),
                                     NeedInt(row, "early_unlock_crystals"), NeedInt(row, "unlock_gold"),
                                     NeedInt(row, "mosaic_cost")});
    });
    table.Each("FactionLocation",
               [](Element row) { lstHOFactionBadges->push_back(NeedInt(row, "BadgesCount")); });
}

const t_xmlhounlock_level* GetXmlHOUnlockLevel(int location_id) {
    if (!lstHOUnlockLevel) LoadXmlHOUnlock();
    return Lookup(*lstHOUnlockLevel, &t_xmlhounlock_level::loc_id, location_id);
}

int GetXmlHOFactionBadgesByOrder(int order) {
    if (!lstHOFactionBadges) LoadXmlHOUnlock();
    return order >= 0 && order < static_cast<int>(lstHOFactionBadges->size()) ? (*lstHOFactionBadges)[order]
                                                                              : 9999;
}

void LoadXmlAnomalyEffect() {
    lstHOAnomalyEffect.emplace();
    Table("BundleXMLShort/HO/ho_anomaly_effect").Each("Anomaly", [](Element row) {
        lstHOAnomalyEffect->push_back(
            {NeedText(row, "ID"), NeedInt(row, "Energy"), NeedInt(row, "Exp"), NeedInt(row, "Gold")});
    });
}

int GetXmlAnomalyEffect(std::string_view anomaly, int item_id) {
    if (!lstHOAnomalyEffect) LoadXmlAnomalyEffect();
    const t_xmlanomaly_effect* row = Lookup(*lstHOAnomalyEffect, &t_xmlanomaly_effect::ID, anomaly);
    if (!row) return 0;
    return item_id == kEnergy       ? row->Energy
           : item_id == kGold       ? row->Gold
           : item_id == kExperience ? row->Exp
                                    : 0;
}

void LoadHOAdditionalReward() {
    dicHOAdditionalReward.emplace();
    Table("BundleXMLShort/HO/ho_mode_additional_reward").Each("Difficulty", [](Element row) {
        std::vector<t_resfallitem>& drops = (*dicHOAdditionalReward)[XMLReadInt(row, "game_mode")];
        for (const Element part : row.children("Item")) {
            t_resfallitem& drop = drops.emplace_back();
            drop.ID = XMLReadInt(part, "ID");
            drop.count = XMLReadInt(part, "count");
            drop.probability = XMLReadFloat(part, "probability");
            drop.ho_level_up = XMLReadInt(part, "ho_level_up");
            drop.daynight = XMLReadInt(part, "daynight");
        }
    });
}

const std::vector<t_resfallitem>* GetXmlHOAdditionalRewardGet(int regime_code) {
    if (!dicHOAdditionalReward) LoadHOAdditionalReward();
    return Lookup(*dicHOAdditionalReward, regime_code);
}

}  // namespace GameCoreData
