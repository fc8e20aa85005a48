#include "game/map/view/map_sound_controller.h"

#include "game/data/places/passes.h"
#include "game/flow/media/sounds.h"
#include "game/map/map_zoom.h"
#include "game/map/registry.h"
#include "game/map/view/camera.h"

namespace {
const auto described = Describe<MapSoundController>("MapSoundController");

constexpr float kReach = 700;  // map units
}  // namespace

void MapSoundController::Update() {
    const Ref<MapZoom> map = GameCoreData::GetMapZoom();
    const Ref<AudioGameSource> sound = object.Get<AudioGameSource>();
    if (!map || !sound) return;
    const Vec2 place = map->object.FromCanvas(object.ToCanvas(Vec2()));
    const float away = (place + map->camera.MapCenterP.Get()).Length();
    const bool rests = map->registry.MapSubwndIsPaused() || GameCoreData::NightMode;
    sound->SetVolume(rests ? 0 : std::max(0.0f, 1 - away / kReach) / map->camera.GetMapScale());
}
