#include "game/data/trade/day_offers.h"

#include <algorithm>

#include "game/data/services.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

namespace {
double RemainTime(double start) { return std::max(start + kSecondsPerDay - GetSysCurTime(), 0.0); }
}  // namespace

void MMGStart() { MMGLastStartTime = GetSysCurTime(); }
bool MMGIfCanBeStarted() { return GetSysCurTime() - MMGLastStartTime > kSecondsPerDay; }
double MMGGetRemainTime() { return RemainTime(MMGLastStartTime); }
double AR1GetRemainTime() { return RemainTime(AR1LastStartTime); }

void LoadXmlGeneralMMGData() {
    XMLGeneralMMGData.emplace();
    Table("BundleXMLShort/General/general_mmg_data").Each("ItemReward", [](Element row) {
        XMLGeneralMMGData->push_back({NeedInt(row, "ID"), NeedInt(row, "count")});
    });
}

const std::vector<t_invitem>& XmlGeneralMMGDataFetch() {
    if (!XMLGeneralMMGData) LoadXmlGeneralMMGData();
    return *XMLGeneralMMGData;
}

}  // namespace GameCoreData
