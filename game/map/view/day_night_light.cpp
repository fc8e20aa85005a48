#include "game/map/view/day_night_light.h"

#include <algorithm>

#include "engine/base/time.h"
#include "game/map/map_zoom.h"

namespace {
constexpr float kDawn = 0.4f;  // seconds for the light to return after a film
}  // namespace

void MapDayNight::Step() {
    darkness_ = std::max(eclipse_, darkness_ - Time::Frame() / kDawn);
    const float k = std::max(night_, darkness_);
    if (k == shown_) return;
    shown_ = k;
    for (const char* layer : {"NIGHT", "NIGHT_CLOUD"}) {
        const Object night = map.object.Child(layer);
        night.SetAlpha(k);
        night.SetActive(k > 0);
    }
}
