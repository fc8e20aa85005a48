// Darkens the map during some films. Their clips move Frame from 0 to 600: the map is dark from 30 to 300 and
// light again from 500.
#include <algorithm>

#include "game/map/encounters/night.h"
#include "game/map/map_zoom.h"
#include "game/map/view/day_night_light.h"

namespace {

class MapEclipseAnime : public Component {
public:
    float Frame = 0;

    void Update() override { Darken(Frame <= 300 ? Frame / 30 : (500 - Frame) / 200); }
    void OnDisable() override { Darken(0); }  // in case the film was interrupted
    void OnDestroy() override { Darken(0); }

private:
    static void Darken(float share) {
        if (const Ref<MapZoom> map = GameCoreData::GetMapZoom())
            map->night.light.Eclipse(std::clamp(share, 0.0f, 1.0f));
    }
};
const auto described = Describe<MapEclipseAnime>("MapEclipseAnime").Field("Frame", &MapEclipseAnime::Frame);

}  // namespace
