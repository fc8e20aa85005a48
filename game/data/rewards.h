// What rewards come to: what a chest holds, what running bonuses and anomalies add to a reward, and which
// things drop by chance alone.
#pragma once

#include "game/data/game_modes.h"
#include "game/data/item_lists.h"
#include "game/data/passes.h"

namespace GameCoreData {

// Everything that may be in it; how much of that is drawn says the item's SubItemCount.
std::vector<t_invitem> GetChestInvList(int item_id);

// The extra amount for a reward of so many.
int InvGetBonusAddon(int item_id, int init_count, HOAnomalyType anomaly);

// Whether an item can be found now, but nobody can say when.
bool InvItemIfRandom(int find_item_id, LocationStates LocationOpened);

}  // namespace GameCoreData
