// A row of slots under a window, of which some can be seen. Arrows and fingers move it; left alone, it comes
// to rest at a whole slot.
#pragma once

#include <algorithm>
#include <cmath>

#include "engine/base/time.h"
#include "engine/input/input.h"
#include "game/data/springs.h"

class SlotStrip {
public:
    SlotStrip() { place_.SetParams(100); }

    void Begin(size_t count) {
        count_ = static_cast<int>(count);
        place_.SetInitValue(0);
    }
    void SetSeen(int seen) { seen_ = seen; }
    void Scroll(float slots) { place_.SetGoal(std::clamp(place_.GetGoal() + slots, 0.0f, Last())); }
    void SwipeBy(float pixels) { Scroll(pixels / 100); }

    bool Step() {  // every frame; true: it moved
        if (Input::Fingers().empty()) place_.SetGoal(std::min(std::floor(place_.GetGoal() + 0.5f), Last()));
        return place_.Update(Time::Frame());
    }

    bool CanGoBack() const { return place_.GetGoal() >= 0.5f; }
    bool CanGoOn() const { return place_.GetGoal() <= Last() - 0.5f; }

    // Where a slot stands. A few stand in the middle.
    float X(int slot, float step, float first) const {
        const auto n = static_cast<float>(slot);
        return Last() > 0 ? first + step * (n - place_.Get())
                          : step * (n - static_cast<float>(count_ - 1) / 2);
    }

private:
    float Last() const { return static_cast<float>(std::max(count_ - seen_, 0)); }

    GameCoreData::t_spring place_;  // the slot at the left end
    int count_ = 0, seen_ = 5;
};
