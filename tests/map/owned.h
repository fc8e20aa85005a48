#pragma once

#include "game/data/items/inventory.h"
#include "game/data/player/map_progress.h"

// The number of an item that the player has, including what is still flying to the HUD.
inline int Owned(int item_id) {
    int count = GameCoreData::InvGetCount(item_id);
    for (const GameCoreData::t_ho_inv_item& due : GameCoreData::map_progress.MapFlyingItem)
        count += due.item_id == item_id ? due.item_cnt : 0;
    return count;
}
