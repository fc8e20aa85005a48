#include "game/map/hud/quest_indicator.h"

#include "game/map/map_zoom.h"
#include "game/map/registry.h"

namespace {
const auto described = Describe<QuestIndicator>("QuestIndicator");
constexpr float kScale = 0.3f;
}  // namespace

void QuestIndicator::Awake() {
    Vec2 around{1, 1};
    for (Object o = object.Parent(); o && o.Name() != "MAP"; o = o.Parent()) around = around * o.Scale();
    if (around.x != 0 && around.y != 0) object.SetScale({kScale / around.x, kScale / around.y});
}

void QuestIndicator::Update() {
    if (const Ref<MapZoom> map = GameCoreData::GetMapZoom())
        object.SetAlpha(map->registry.MapSubwndIsPaused() ? 0 : alpha_);
}
