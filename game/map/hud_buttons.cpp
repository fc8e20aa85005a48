// The buttons of the frame around the map. They answer while nothing covers it.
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
    void NotYet() {}  // what it leads to is still to be built: it stays silent

private:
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
    for (const char* button : {"BtnShop", "BtnInventory", "BtnFriends", "BtnFactions", "BtnRecords",
                               "BtnJournal", "BtnAvatar", "BtnCollection", "BtnMail", "BtnBank", "BtnGold",
                               "BtnCrystal", "BtnDravo", "BtnEnergy", "BtnCandles", "BtnAchievements"}) {
        type.Operation(button, &MapHUD::NotYet);
    }
    return type;
}();

}  // namespace
