#include "game/map/rewards.h"

#include "game/map/inventory.h"
#include "game/map/map_zoom.h"

void MapRewards::HODone(int, const std::vector<GameCoreData::t_ho_inv_item>& lstSuccessItems,
                        std::string_view, std::string_view, std::string_view, Object, bool) {
    for (const auto& item : lstSuccessItems) map.inventory.InvAdd(item.item_id, item.item_cnt);
}
void MapRewards::FlyingItemAdd(Vec2, int item_id, int item_cnt, bool) {
    map.inventory.InvAdd(item_id, item_cnt);
}
bool MapRewards::MapFlyingItemIfPresent() const { return false; }
void MapRewards::BtnMapSpawnItem() {}
void MapRewards::UpdateFlyingItems() {}
