#include "game/data/player/general.h"

#include <algorithm>

#include "game/data/tools/table.h"

namespace GameCoreData {

namespace {

bool IsIn(Element row, std::string_view list) { return row.parent().name() == list; }

}  // namespace

void LoadXmlGeneralData() {
    XMLGeneralData.emplace();
    const Table table("BundleXMLShort/General/general_data");
    XMLGeneralData->is_read = table.IsRead();
    table.Each("ItemReward", [](Element row) {
        if (!IsIn(row, "ItemsAtStart")) return;
        XMLGeneralData->lstItemsAtStart.push_back({NeedInt(row, "ID"), NeedInt(row, "count")});
    });
    table.Each("Item", [](Element row) {
        if (IsIn(row, "HelpReqList")) XMLGeneralData->hsHelpReq.insert(NeedInt(row, "ID"));
    });
    table.Each("WndGameUpdate",
               [](Element row) { XMLGeneralData->WndGameUpdateLevel = NeedInt(row, "level"); });
}

const t_xml_general_data& XmlGeneralDataFetch() {
    if (!XMLGeneralData) LoadXmlGeneralData();
    return *XMLGeneralData;
}

int XmlGeneralDataGetGameUpdateLevel() { return XmlGeneralDataFetch().WndGameUpdateLevel; }

void LoadXmlGeneralMatch3Data() {
    XMLGeneralMatch3Data.emplace();
    const Table table("BundleXMLShort/General/general_match3_data");
    table.Each("Build", [](Element row) { XMLGeneralMatch3Data->MaxLevelID = XMLReadInt(row, "count"); });
    table.Each("ExcludeRandomSeed", [](Element row) {
        XMLGeneralMatch3Data->ExcludeRandomSeed.push_back(XMLReadInt(row, "level_id"));
    });
}

const t_xml_general_match3_data& XmlGeneralMatch3DataFetch() {
    if (!XMLGeneralMatch3Data) LoadXmlGeneralMatch3Data();
    return *XMLGeneralMatch3Data;
}

void LoadXmlGeneralBlastData() {
    XMLGeneralBlastData.emplace();
    Table("BundleXMLShort/General/general_blast_data").Each("Level", [](Element row) {
        (*XMLGeneralBlastData)[NeedInt(row, "character")].push_back(NeedInt(row, "ID"));
    });
}

const std::vector<int>& XmlGeneralBlastDataFetch(int character_id) {
    if (!XMLGeneralBlastData) LoadXmlGeneralBlastData();
    return (*XMLGeneralBlastData)[character_id];
}

const std::vector<t_xmlmatch3drop_item>& GetMatch3DropData() {
    if (lstMatch3Drop) return *lstMatch3Drop;
    lstMatch3Drop.emplace();
    Table("BundleXMLShort/Match3/match3_drop_data").Each("Drop", [](Element row) {
        lstMatch3Drop->push_back({{NeedInt(row, "count1"), NeedInt(row, "count2"), NeedInt(row, "count3")}});
    });
    return *lstMatch3Drop;
}

int GetMatch3DropCount(int already_found_cnt, int group_id) {
    const auto& rows = GetMatch3DropData();
    if (rows.empty()) return 10;
    const auto& counts = rows[std::clamp(already_found_cnt, 0, static_cast<int>(rows.size()) - 1)].cnt;
    return counts[group_id >= 0 && group_id < static_cast<int>(counts.size()) ? group_id : 0];
}

}  // namespace GameCoreData
