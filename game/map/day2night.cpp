#include "game/map/day2night.h"

#include "engine/base/screen.h"
#include "engine/base/time.h"
#include "engine/ui/animator.h"
#include "game/data/triggers.h"
#include "game/map/map_zoom.h"
#include "game/map/night.h"

namespace {
const auto described = Describe<Day2Night>("Day2Night");

constexpr int kHasSeenItOften = 3302;  // trigger: from then on it takes half the time
}  // namespace

void Day2Night::Awake() {
    Root().SetActive(false);
    audio_slow.Add("sounds/trailer_underworld_slow");
    audio_slow.SetVolume(0.5f);
    audio_fast.Add("sounds/trailer_underworld_fast");
}

void Day2Night::DoFlash(bool to_night) {
    if (IsInTransition()) return;
    const bool fast = GameCoreData::TriggerGet(kHasSeenItOften);
    SwitchFlashT = fast ? 1.5f : 3;
    FlashT = fast ? 3.2f : 6.7f;
    to_night_ = to_night;
    MapModeChanged = false;
    Root().SetActive(true);
    if (const Ref<Animator> animator = object.Get<Animator>()) {
        animator->SetNumber("SPEED", fast ? 2 : 1);
        animator->Trigger(to_night ? "START" : "RETURN");
    }
    (fast ? audio_fast : audio_slow).Play();
}

void Day2Night::Update() {
    const Ref<MapZoom> map = GameCoreData::GetMapZoom();
    if (!IsInTransition() || !map) return;
    FlashT = std::max(FlashT - Time::Frame(), 0.0f);
    const float scale = Screen::IsPortrait() ? 2 : 1;
    object.SetScale({scale, scale});
    if (FlashT <= SwitchFlashT && !MapModeChanged) {
        MapModeChanged = true;
        map->night.SetNightModeLo(to_night_);
        map->night.UpdateHUDNightBtn();
    }
    if (IsInTransition()) return;
    Root().SetActive(false);
    map->night.OnDayNightTransitionFinished();
}
