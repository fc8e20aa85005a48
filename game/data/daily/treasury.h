// The treasury: a key opens a row of chests one after another. Each chest has one of several sets of rewards.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "game/data/items/item_lists.h"

namespace GameCoreData {

struct t_restreasurychestset {
    std::vector<t_ho_inv_item> Reward;
};

struct t_restreasurychest {
    int price = 0;      // in crystals; the first chest costs the key instead
    int ItemLogID = 0;  // the item under which the purchase is reported; 0: none
    std::vector<t_restreasurychestset> Set;
};

struct t_restreasurydata {
    std::map<int, t_restreasurychest> Chest;  // by number, from 1
};
inline std::optional<std::map<int, t_restreasurydata>> lstTreasuryData;  // by the key's item id
void LoadXmlTreasury();
const t_restreasurydata* TreasuryGet(int item_id);  // none: nullptr
int TreasuryKeyHeld();                              // the cheapest key that the player has, 0: none
int TreasuryKeyHunt(int key);                       // the hunt (HuntID) that gives it

}  // namespace GameCoreData
