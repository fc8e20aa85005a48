// A game clock that stays at the time a test sets.
#pragma once

#include "engine/base/time.h"

inline void SetClock(int day, double seconds = 0, int hours_east = 0) {
    constexpr int kDaysToUnix = 719162;
    const double wall = day * 86400.0 + seconds;
    const auto utc = static_cast<int64_t>(wall - kDaysToUnix * 86400.0 - hours_east * 3600.0);
    Time::SetSource([=] { return Time::Reading{0, wall, utc}; });
}
