#include "game/map/encounters/day2night.h"

#include "engine/base/screen.h"
#include "engine/base/time.h"
#include "engine/ui/animator.h"
#include "game/data/ids/trigger_ids.h"
#include "game/data/story/triggers.h"
#include "game/map/encounters/night.h"
#include "game/map/map_zoom.h"

namespace {
const auto described = Describe<Day2Night>("Day2Night");

// The names of the places would stay upright while the town turns over.
void ShowNames(bool shown) {
    if (const Ref<MapZoom> map = GameCoreData::GetMapZoom()) map->object.Child("TITLES").SetActive(shown);
}

}  // namespace

void Day2Night::Awake() {
    Root().SetActive(false);
    audio_slow_.Add("sounds/trailer_underworld_slow");
    audio_slow_.SetVolume(0.5f);
    audio_fast_.Add("sounds/trailer_underworld_fast");
}

void Day2Night::DoFlash(bool to_night) {
    if (IsInTransition()) return;
    const bool fast = GameCoreData::TriggerGet(GameCoreData::TriggerID::kStairsSeen);
    switches_at_ = fast ? 1.5f : 3;
    flash_ = fast ? 3.2f : 6.7f;
    to_night_ = to_night;
    has_switched_ = false;
    Root().SetActive(true);
    ShowNames(false);
    if (const Ref<Animator> animator = object.Get<Animator>()) {
        animator->SetNumber("SPEED", fast ? 2 : 1);
        animator->Trigger(to_night ? "START" : "RETURN");
    }
    (fast ? audio_fast_ : audio_slow_).Play();
}

void Day2Night::Update() {
    const Ref<MapZoom> map = GameCoreData::GetMapZoom();
    if (!IsInTransition() || !map) return;
    flash_ = std::max(flash_ - Time::Frame(), 0.0f);
    const float scale = Screen::IsPortrait() ? 2 : 1;
    object.SetScale({scale, scale});
    if (flash_ <= switches_at_ && !has_switched_) {
        has_switched_ = true;
        map->night.SetNightModeLo(to_night_);
        map->night.UpdateHUDNightBtn();
    }
    if (IsInTransition()) return;
    Root().SetActive(false);
    ShowNames(true);
    map->night.OnDayNightTransitionFinished();
}
