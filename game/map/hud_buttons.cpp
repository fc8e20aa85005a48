// The buttons of the frame around the map. They answer while nothing covers it.
#include "game/data/items.h"
#include "game/map/arrows.h"
#include "game/map/hud.h"
#include "game/map/launcher.h"
#include "game/map/map_zoom.h"
#include "game/map/registry.h"
#include "game/map/sounds.h"
#include "game/map/trailers.h"

namespace {

// On the object "HUD".
class MapHUD : public Component {
public:
    void BtnOptions() {
        if (Accepts(CNWBO_SUBWNDISPAUSED)) Launcher::PrefabWndOptions();
    }
    void BtnShow() {
        if (!Accepts(CNWBO_SUBWNDISPAUSED)) return;
        MapHud& hud = GameCoreData::GetMapZoom()->hud;
        hud.LocationBarsVisible = !hud.LocationBarsVisible;
        hud.UpdateHUD();
    }
    void BtnTrailerSkip() {
        if (const Ref<MapZoom> map = GameCoreData::GetMapZoom()) map->trailers.BtnTrailerSkip();
    }
    void BtnShop() {
        if (!Accepts(CNWBO_SUBWNDISPAUSED)) return;
        MapArrows& arrows = GameCoreData::GetMapZoom()->arrows;
        Launcher::PrefabWndShop(GroupOf(std::exchange(arrows.force_open_shop_id, 0), -1));
    }
    void BtnEnergy() { ShopFor(kEnergyPotion); }
    void BtnCandles() { ShopFor(kCandles); }
    void BtnInventory() {
        if (!Accepts(CNWBO_SUBWNDISPAUSED)) return;
        MapArrows& arrows = GameCoreData::GetMapZoom()->arrows;
        Launcher::PrefabWndInventory(GroupOf(std::exchange(arrows.force_open_inventory_id, 0), 0));
    }
    void BtnFactions() {
        if (Accepts(CNWBO_SUBWNDISPAUSED)) Launcher::PrefabWndFactions();
    }
    void BtnCollection() {
        if (Accepts(CNWBO_ALL)) Launcher::PrefabWndCollection();
    }
    void BtnBank() {
        if (Accepts(CNWBO_ALL)) Launcher::PrefabWndBank(false, {}, true);
    }
    void BtnCrystal() {
        if (Accepts(CNWBO_ALL)) Launcher::PrefabWndBank(true, {}, true);
    }
    void NotYet() {}  // what it leads to is still to be built: it stays silent

private:
    static constexpr int kEnergyPotion = 2001, kCandles = 201;

    // The shop's group of an item; 0, the one it was left at, without one.
    static int GroupOf(int item_id, int of_no_group) {
        const GameCoreData::t_xmlshopitem* item = GameCoreData::ShopItemFetch(item_id);
        if (!item) return 0;
        const int group = static_cast<int>(item->kind);
        return group == 0 ? of_no_group : group;
    }
    void ShopFor(int item_id) {
        if (const Ref<MapZoom> map = GameCoreData::GetMapZoom()) map->arrows.force_open_shop_id = item_id;
        BtnShop();
    }
    static bool Accepts(int gate) {
        const Ref<MapZoom> map = GameCoreData::GetMapZoom();
        if (!map || map->MapItemsIfBlocked() || !map->registry.CanNewWindowBeOpened(gate)) return false;
        map->sounds.AudioBtnClick();
        return true;
    }
};

const auto described = [] {
    auto type = Describe<MapHUD>("MapHUD");
    type.Operation("BtnOptions", &MapHUD::BtnOptions).Operation("BtnShow", &MapHUD::BtnShow);
    type.Operation("BtnTrailerSkip", &MapHUD::BtnTrailerSkip);
    type.Operation("BtnShop", &MapHUD::BtnShop).Operation("BtnEnergy", &MapHUD::BtnEnergy);
    type.Operation("BtnCandles", &MapHUD::BtnCandles).Operation("BtnInventory", &MapHUD::BtnInventory);
    type.Operation("BtnFactions", &MapHUD::BtnFactions).Operation("BtnCollection", &MapHUD::BtnCollection);
    type.Operation("BtnBank", &MapHUD::BtnBank).Operation("BtnGold", &MapHUD::BtnBank);
    type.Operation("BtnCrystal", &MapHUD::BtnCrystal);
    for (const char* button :
         {"BtnFriends", "BtnRecords", "BtnJournal", "BtnAvatar", "BtnMail", "BtnDravo", "BtnAchievements"}) {
        type.Operation(button, &MapHUD::NotYet);
    }
    return type;
}();

}  // namespace
