// Small tables about items and characters: characters' names, picture sizes, and which items are charges,
// gifts, or can be requested from friends.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/types.h"
#include "game/data/places/game_modes.h"

namespace GameCoreData {

struct t_xmlcharitem {
    int ID = 0;
    std::string name_term;
};

struct t_resitemextra {
    int ID = 0;
    Vec2 size;
};

inline std::optional<std::vector<t_xmlcharitem>> lstGameChar;
void LoadXmlGameChars();
const std::vector<t_xmlcharitem>& CharItemGetList();
std::string_view CharItemGetName(int id);

inline std::optional<std::vector<t_resitemextra>> lstResItemExtra;
void LoadXmlItemExtra();
Vec2 GetExtraInvSize(int id);

// Charges renew what a collection has made: scenery on the map, or a profession's item.
inline std::optional<std::set<int>> InvItemChargesListScenery, InvItemChargesListProf;
void LoadXmlChargesItems();
bool CheckIfItemIsProfCharge(int item_id);
bool CheckIfItemIsSceneryCharge(int item_id);
bool CheckIfItemIsCharge(int item_id);
bool CheckIfItemIsProfItem(int item_id);

inline std::optional<std::set<int>> InvItemGiftConsumable;
inline std::optional<std::map<int, int>> InvItemGiftNonConsumable;  // item id to the level that unlocks it
void LoadXmlGiftItems();
const std::set<int>& InvItemGiftConsumableGet();
const std::map<int, int>& InvItemGiftNonConsumableGet();
void QORN_UpdateGiftNonConsumable();  // tells the social hub which gifts are locked

bool CheckIfItemCanBeHelpRequested(int item_id);

// A scroll puts an anomaly on a location, its calming takes it away again.
struct Scroll {
    int item_id;
    HOAnomalyType anomaly;
    int calming_id;
};
inline constexpr Scroll kScrolls[] = {{6037, HOAnomalyType::CrazyTimer, 6038},
                                      {6039, HOAnomalyType::LetterDisappearance, 6040},
                                      {6041, HOAnomalyType::UpsideDown, 6042},
                                      {6043, HOAnomalyType::Hallucinations, 6044}};

}  // namespace GameCoreData
