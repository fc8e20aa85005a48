#include "game/data/story/encounters.h"

#include "engine/base/lookup.h"
#include "game/data/player/levels.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

namespace {

std::vector<t_invitem> ReadItems(Element row, const char* child) {
    std::vector<t_invitem> items;
    for (const Element part : row.children(child)) {
        items.push_back({XMLReadInt(part, "ID"), XMLReadInt(part, "count")});
    }
    return items;
}

}  // namespace

void LoadXmlHuntData() {
    lstHuntData.emplace();
    Table("BundleXMLShort/Hunt/hunt_data").Each("Hunt", [](Element row) {
        t_reshuntitem& hunt = lstHuntData->emplace_back();
        hunt.kind = XMLReadInt(row, "Kind");
        hunt.char_id = XMLReadInt(row, "char_id");
        hunt.next_in_hours = XMLReadInt(row, "next_in_hours");
        hunt.trigger_after_quest = XMLReadInt(row, "trigger_after_quest");
        hunt.root_widget = XMLReadString(row, "root_widget");
        hunt.place_count = XMLReadInt(row, "place_count");
        hunt.term_title = XMLReadString(row, "title");
        hunt.term_desc = XMLReadString(row, "desc");
        hunt.min_reward_cnt = XMLReadInt(row, "min_reward_cnt");
        hunt.max_reward_cnt = XMLReadInt(row, "max_reward_cnt");
        hunt.is_night = XMLReadInt(row, "is_night") > 0;
        hunt.ItemReq = ReadItems(row, "ItemReq");
        for (const Element part : row.children("ItemReward")) {
            hunt.ItemReward.push_back({XMLReadInt(part, "ID"), XMLReadInt(part, "count"),
                                       XMLReadInt(part, "task_active_id"), XMLReadIntDef(part, "P", 100)});
        }
    });
}

const std::vector<t_reshuntitem>& HuntGetList() {
    if (!lstHuntData) LoadXmlHuntData();
    return *lstHuntData;
}

const t_reshuntitem* HuntGet(int kind) { return Lookup(HuntGetList(), &t_reshuntitem::kind, kind); }

void LoadXmlPoisonData() {
    lstPoisonData.emplace();
    Table("BundleXMLShort/Poison/poison_data").Each("Poison", [](Element row) {
        lstPoisonData->push_back({XMLReadInt(row, "Kind"), XMLReadInt(row, "char_id"),
                                  XMLReadString(row, "title"), XMLReadString(row, "desc"),
                                  XMLReadInt(row, "min_reward_cnt"), XMLReadInt(row, "max_reward_cnt"),
                                  ReadItems(row, "ItemReq"), ReadItems(row, "ItemReward")});
    });
}

const std::vector<t_respoisonitem>& PoisonGetList() {
    if (!lstPoisonData) LoadXmlPoisonData();
    return *lstPoisonData;
}

const t_respoisonitem* PoisonGet(int kind) { return Lookup(PoisonGetList(), &t_respoisonitem::kind, kind); }

void LoadXmlDailyTreasuresData() {
    dicDailyTreasures.emplace();
    Table("BundleXMLShort/Hunt/daily_treasures").Each("Level", [](Element row) {
        std::vector<t_dailytreasure>& levels = (*dicDailyTreasures)[NeedInt(row.parent(), "ID")];
        const t_dailytreasure level{NeedInt(row, "ID"), NeedItems(row, "Item")};
        if (Lookup(levels, &t_dailytreasure::level, level.level)) throw BadRow{row, "ID"};
        levels.push_back(level);
    });
}

const std::vector<t_invitem>* DailyTreasuresGet(int click_id) {
    if (!dicDailyTreasures) LoadXmlDailyTreasuresData();
    const std::vector<t_dailytreasure>* treasures = Lookup(*dicDailyTreasures, click_id);
    if (!treasures) return nullptr;
    const int player_level = ExpLevelGet();
    const std::vector<t_invitem>* items = nullptr;
    for (const t_dailytreasure& treasure : *treasures) {
        if (treasure.level <= player_level) items = &treasure.item;
    }
    return items;
}

}  // namespace GameCoreData
