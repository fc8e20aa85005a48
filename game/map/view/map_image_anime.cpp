// The camera of a film: a clip moves and scales this object, and the map follows it, even beyond the map's
// edge.
#include "game/map/films/trailers.h"
#include "game/map/map_zoom.h"
#include "game/map/view/camera.h"

namespace {

class MapImageAnime : public Component {
public:
    float set_scale = 1;

    void Update() override {
        const Ref<MapZoom> map = GameCoreData::GetMapZoom();
        if (!map) return;
        map->camera.clamp_disabled = true;
        map->trailers.TrailerSetPos(object.Position(), set_scale, true, false);
    }
    void OnDisable() override {
        if (const Ref<MapZoom> map = GameCoreData::GetMapZoom()) map->camera.clamp_disabled = false;
    }
};
const auto described = Describe<MapImageAnime>("MapImageAnime").Field("set_scale", &MapImageAnime::set_scale);

}  // namespace
