// Some films darken the map: their clips move a frame from 0, day, over 300, night, to 600, day again.
#include <algorithm>
#include <cmath>

#include "game/map/day_night_light.h"
#include "game/map/map_zoom.h"
#include "game/map/night.h"

namespace {

class MapEclipseAnime : public Component {
public:
    float Frame = 0;

    void Update() override { Darken(Frame <= 300 ? Frame / 30 : (500 - Frame) / 200); }
    void OnDisable() override { Darken(0); }  // the film was left in the middle
    void OnDestroy() override { Darken(0); }

private:
    static void Darken(float share) {
        if (const Ref<MapZoom> map = GameCoreData::GetMapZoom())
            map->night.light.Eclipse(std::clamp(share, 0.0f, 1.0f));
    }
};
const auto described = Describe<MapEclipseAnime>("MapEclipseAnime").Field("Frame", &MapEclipseAnime::Frame);

}  // namespace
