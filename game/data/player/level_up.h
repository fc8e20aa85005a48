// What the level-up window shows for each level, and the trailer that introduces the game.
#pragma once

#include <map>
#include <optional>
#include <string>

namespace GameCoreData {

struct t_reslevelupdata {
    std::string desc_term;
    bool no_image = false;  // this level unlocks no location
};
inline std::optional<std::map<int, t_reslevelupdata>> lstLevelUpData;
void LoadXmlLevelUp();
std::string LevelUpGetName(int id);  // a term
bool LevelUpIfLocImagePresent(int id);

struct t_restrailerdata {
    int intro_id = 0;  // 0: there is no intro
};
inline std::optional<t_restrailerdata> TrailerData;
void LoadXmlTrailerData();
const t_restrailerdata& TrailerGetList();

}  // namespace GameCoreData
