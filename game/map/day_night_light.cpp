#include "game/map/day_night_light.h"

#include <algorithm>

#include "engine/base/time.h"
#include "game/map/map_zoom.h"

namespace {
constexpr float kDawn = 0.4f;  // seconds: who leaves a film in the dark sees the day come
}  // namespace

MapDayNight::MapDayNight(MapZoom& its_map) : MapFeature(its_map) { DayNightSpring.SetParams(100); }

void MapDayNight::ForceSetK(float k) { DayNightSpring.SetInitValue(k); }

void MapDayNight::Step() {
    DayNightSpring.Update(Time::Frame());
    darkness_ = std::max(eclipse_, darkness_ - Time::Frame() / kDawn);
    const float k = std::max(DayNightSpring.Get(), darkness_);
    if (k == CurrentSetK) return;
    CurrentSetK = k;
    for (const char* layer : {"NIGHT", "NIGHT_CLOUD"}) {
        const Object night = map.object.Child(layer);
        night.SetAlpha(k);
        night.SetActive(k > 0);
    }
}
