// What rewards consist of: the contents of chests, the extra amounts from bonuses and anomalies, and items
// that drop at random.
#pragma once

#include "game/data/items/item_lists.h"
#include "game/data/places/game_modes.h"
#include "game/data/places/passes.h"

namespace GameCoreData {

// Everything that the chest can contain; SubItemCount of the item says how much is drawn.
std::vector<t_invitem> GetChestInvList(int item_id);

// The extra amount that bonuses and the anomaly add to a reward of init_count.
int InvGetBonusAddon(int item_id, int init_count, HOAnomalyType anomaly);

// True if the item can be found now, but only by chance.
bool InvItemIfRandom(int find_item_id, LocationStates LocationOpened);

}  // namespace GameCoreData
