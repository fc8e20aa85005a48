// A clock that only tests advance: each Tick runs one frame.
#pragma once

#include "engine/app/app.h"
#include "engine/base/time.h"

inline double hand_clock = 1000;

inline void Tick(double seconds = 0.02) {
    static const bool set = [] {
        Time::SetSource([] { return Time::Reading{hand_clock, hand_clock, 0}; });
        Time::BeginFrame();
        return true;
    }();
    static_cast<void>(set);
    hand_clock += seconds;
    App::RunFrame();
}
