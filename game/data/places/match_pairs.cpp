#include "game/data/places/match_pairs.h"

#include "engine/base/lookup.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

void LoadXmlMatchPairs() {
    lstMatchPairsData.emplace();
    Table("BundleXMLShort/MatchPairs/matchpairs_data").Each("Day", [](Element row) {
        t_resmatchpairsdata day;
        for (const Element part : row.children("Stage")) {
            day.Stage.push_back({NeedInt(part, "ID1"), NeedInt(part, "ID2")});
        }
        if (!lstMatchPairsData->try_emplace(XMLReadInt(row, "ID"), std::move(day)).second)
            throw BadRow{row, "ID"};
    });
}

const t_resmatchpairsdata* MatchPairsGet(int id) {
    if (!lstMatchPairsData) LoadXmlMatchPairs();
    return Lookup(*lstMatchPairsData, id);
}

}  // namespace GameCoreData
