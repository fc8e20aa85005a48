// Settings of the whole game, of match-3 and of blast levels.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <set>
#include <vector>

#include "game/data/items/item_lists.h"

namespace GameCoreData {

struct t_xml_general_data {
    bool is_read = false;                    // false: the table can't be read, maybe only for now
    std::vector<t_invitem> lstItemsAtStart;  // what a new player starts with
    std::set<int> hsHelpReq;                 // the social hub is told how many of these the player has
    int WndGameUpdateLevel = 3;              // from this level the game downloads all missing content
};

struct t_xml_general_match3_data {
    int MaxLevelID = 160;                // the last level that exists
    std::vector<int> ExcludeRandomSeed;  // levels that are never replayed at random
};

struct t_xmlmatch3drop_item {
    std::array<int, 3> cnt{};  // by the level's group of resources
};

inline std::optional<t_xml_general_data> XMLGeneralData;
void LoadXmlGeneralData();
const t_xml_general_data& XmlGeneralDataFetch();
int XmlGeneralDataGetGameUpdateLevel();

inline std::optional<t_xml_general_match3_data> XMLGeneralMatch3Data;
void LoadXmlGeneralMatch3Data();
const t_xml_general_match3_data& XmlGeneralMatch3DataFetch();

inline std::optional<std::map<int, std::vector<int>>> XMLGeneralBlastData;
void LoadXmlGeneralBlastData();
const std::vector<int>& XmlGeneralBlastDataFetch(int character_id);  // the character's levels, in order

// How many resources a level drops, by the number found so far.
inline std::optional<std::vector<t_xmlmatch3drop_item>> lstMatch3Drop;
const std::vector<t_xmlmatch3drop_item>& GetMatch3DropData();
int GetMatch3DropCount(int already_found_cnt, int group_id);

}  // namespace GameCoreData
