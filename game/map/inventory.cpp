#include "game/map/inventory.h"

#include "game/data/inventory.h"
#include "game/data/time_bonus.h"
#include "game/map/hud.h"
#include "game/map/map_zoom.h"
#include "game/save/progress.h"

void MapInventory::InvAdd(int item_id, int item_cnt) {
    GameCoreData::InvAdd(item_id, item_cnt);
    map.hud.UpdateHUD();
    Progress::Save();
}
bool MapInventory::InvUse(int item_id, int count) { return GameCoreData::InvUse(item_id, count); }
bool MapInventory::BuyInvItem(int, int, int, bool, std::string_view, std::string_view) { return false; }
int MapInventory::GetCrystalPrice(int, int) const { return 0; }
double MapInventory::GetEnergyRestoreInTime() const { return 0; }
