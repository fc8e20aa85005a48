#pragma once

#include "game/data/inventory.h"
#include "game/data/map_progress.h"

// What the player holds, and what is on its way to him.
inline int Owned(int item_id) {
    int count = GameCoreData::InvGetCount(item_id);
    for (const GameCoreData::t_ho_inv_item& due : GameCoreData::map_progress.MapFlyingItem)
        count += due.item_id == item_id ? due.item_cnt : 0;
    return count;
}
