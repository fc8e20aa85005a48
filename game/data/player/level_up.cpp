#include "game/data/player/level_up.h"

#include "engine/base/lookup.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

namespace {

const t_reslevelupdata* LevelUpGet(int id) {
    if (!lstLevelUpData) LoadXmlLevelUp();
    return Lookup(*lstLevelUpData, id);
}

}  // namespace

void LoadXmlLevelUp() {
    lstLevelUpData.emplace();
    Table("BundleXMLShort/LevelUpImage/levelupimage_data").Each("LEVEL", [](Element row) {
        const std::string absent = XMLReadString(row, "IMAGE_ABSENT");
        const t_reslevelupdata level{XMLReadString(row, "TEXT"), !absent.empty() && absent != "0"};
        if (!lstLevelUpData->emplace(XMLReadInt(row, "ID"), level).second) throw BadRow{row, "ID"};
    });
}

std::string LevelUpGetName(int id) {
    const t_reslevelupdata* level = LevelUpGet(id);
    return level ? level->desc_term : "LEVELUP_TEXT_NEW_LOCATION";
}

bool LevelUpIfLocImagePresent(int id) {
    const t_reslevelupdata* level = LevelUpGet(id);
    return level && !level->no_image;
}

// The intro is always trailer 1, whatever the table says.
void LoadXmlTrailerData() {
    TrailerData.emplace();
    Table("BundleXMLShort/Trailer/trailer_data").Each("Intro", [](Element) { TrailerData->intro_id = 1; });
}

const t_restrailerdata& TrailerGetList() {
    if (!TrailerData) LoadXmlTrailerData();
    return *TrailerData;
}

}  // namespace GameCoreData
