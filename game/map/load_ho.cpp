#include "game/map/load_ho.h"

#include "engine/base/text.h"
#include "game/data/controllers.h"
#include "game/map/camera.h"
#include "game/map/location_marks.h"
#include "game/map/map_zoom.h"
#include "game/map/registry.h"
#include "game/map/sounds.h"

namespace {
const auto described =
    Describe<LoadHO>("LoadHO").Field("LevelName", &LoadHO::LevelName).Operation("BtnLoad", &LoadHO::BtnLoad);
}  // namespace

void LoadHO::BtnLoad() {
    const Ref<MapZoom> map = GameCoreData::GetMapZoom();
    if (!map || map->camera.IsFingerMoving() || map->MapItemsIfBlocked()) return;
    if (!map->registry.CanNewWindowBeOpened(CNWBO_ALL)) return;
    map->sounds.AudioBtnClick();
    const int id = LevelName.starts_with("HO") ? Text::Int(LevelName.substr(2)).value_or(0) : 0;
    LocationMarks::Nudge(map->object.Child("TITLES"), id);
}
