#include "game/ui/swipe.h"

#include <cmath>
#include <utility>

#include "engine/input/input.h"
#include "engine/input/pointer.h"

namespace {
const auto zone = Describe<SwipeZone>("SwipeZone").Field("SignalTarget", &SwipeZone::SignalTarget);
const auto manager = Describe<SwipeManager>("SwipeManager")
                         .Field("detectSwipeOnlyAfterRelease", &SwipeManager::detectSwipeOnlyAfterRelease)
                         .Field("SWIPE_THRESHOLD", &SwipeManager::SWIPE_THRESHOLD);
}  // namespace

void SwipeZone::OnSwipeUp(float dt) {
    if (const auto strip = Target().Get<SwipedUpDown>()) strip->OnSwipeUp(dt);
}
void SwipeZone::OnSwipeDown(float dt) {
    if (const auto strip = Target().Get<SwipedUpDown>()) strip->OnSwipeDown(dt);
}
void SwipeZone::OnSwipeLeft(float dt) {
    if (const auto strip = Target().Get<SwipedLeftRight>()) strip->OnSwipeLeft(dt);
}
void SwipeZone::OnSwipeRight(float dt) {
    if (const auto strip = Target().Get<SwipedLeftRight>()) strip->OnSwipeRight(dt);
}

void SwipeManager::Update() {
    for (const Finger& finger : Input::Fingers()) {
        if (finger.phase == Phase::Stationary) continue;
        finger_ = finger.place;
        if (finger.phase == Phase::Began) {
            last_ = finger.place;
            touches_++;
            const auto under = Pointer::Under(finger.place);
            zone_ = under.empty() ? nullptr : under.front().Around<SwipeZone>();
        } else if (finger.phase == Phase::Ended || !detectSwipeOnlyAfterRelease) {
            CheckSwipe(finger.id);
        }
        if (finger.phase == Phase::Ended) is_swiping_ = false;
    }
}

void SwipeManager::CheckSwipe(int finger) {
    const Vec2 way = finger_ - last_;
    const float dx = std::abs(way.x), dy = std::abs(way.y);
    if (!zone_ || dx == dy || std::max(dx, dy) <= SWIPE_THRESHOLD) return;
    if (dy > dx && way.y > 0) zone_->OnSwipeUp(dy);
    else if (dy > dx) zone_->OnSwipeDown(dy);
    else if (way.x > 0) zone_->OnSwipeRight(dx);
    else zone_->OnSwipeLeft(dx);
    is_swiping_ = true;
    Pointer::TakeOver(finger);
    last_ = finger_;
}

Ref<SwipeManager> GameCoreData::GetSwipeManager() {
    static Located<SwipeManager> swipe([] { return Object::Find("SwipeManager"); });
    return swipe.Get();
}

bool IsInSwiping() {
    const Ref<SwipeManager> swipe = GameCoreData::GetSwipeManager();
    return swipe && swipe->IsInSwiping();
}

int PageSwipe::Turns(float way_to_left) {
    const Ref<SwipeManager> swipe = GameCoreData::GetSwipeManager();
    const int touch = swipe ? swipe->Touches() : 0;
    if (std::exchange(touch_, touch) != touch) {
        way_ = 0;
        has_turned_ = false;
    }
    way_ += way_to_left;
    if (has_turned_ || std::abs(way_) <= least_) return 0;
    has_turned_ = true;
    return way_ > 0 ? 1 : -1;
}
