#include "game/map/load_ho.h"

#include "engine/base/text.h"
#include "game/data/controllers.h"
#include "game/data/map_progress.h"
#include "game/data/passes.h"
#include "game/data/triggers.h"
#include "game/map/arrows.h"
#include "game/map/camera.h"
#include "game/map/encounters.h"
#include "game/map/launcher.h"
#include "game/map/location_marks.h"
#include "game/map/map_zoom.h"
#include "game/map/registry.h"
#include "game/map/sounds.h"
#include "game/map/tutorial.h"

using namespace GameCoreData;

namespace {

const auto described =
    Describe<LoadHO>("LoadHO").Field("LevelName", &LoadHO::LevelName).Operation("BtnLoad", &LoadHO::BtnLoad);

constexpr int kBoard = 4;

}  // namespace

void LoadHO::BtnLoad() {
    const Ref<MapZoom> map = GetMapZoom();
    if (!map || map->camera.IsFingerMoving() || map->MapItemsIfBlocked() || TriggerTempGet(801)) return;
    if (!map->registry.CanNewWindowBeOpened(CNWBO_ALL)) return;
    map->sounds.AudioBtnClick();
    const int id = LevelName.starts_with("HO") ? Text::Int(LevelName.substr(2)).value_or(0) : 0;
    if (id < 1 || static_cast<size_t>(id) >= map_progress.LocationOpened.size()) return;
    LocationMarks::Nudge(map->object.Child("TITLES"), id);
    if (!NightMode && map->poisons.IsLocked(id))
        return Launcher::PrefabWndPoisonPlace(id, map->poisons.GetLockKind(id));
    if (NightMode && id == kBoard) {
        if (const Ref<WndTutorial> pointer = GetWndTutorial()) pointer->Message("LOADHO_MATCH3_BLOCKED");
        return;
    }
    map->arrows.MapArrowHide();
    const bool open = map_progress.LocationOpened[static_cast<size_t>(id)] >= 2;
    const t_reshoitem* place = HOItemFetch(id);
    if (open) return Launcher::PrefabWndHOStart(LevelName, false);
    if (NightMode || !place) return;
    place->loc_faction_id < 1 ? Launcher::PrefabWndHOActivate(id) : Launcher::PrefabWndHOActivateFactions(id);
}
