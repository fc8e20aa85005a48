// Keeps fast taps from buying or choosing what the player hasn't seen yet.
#pragma once

#include "engine/base/time.h"

class DeliberateTap {
public:
    void Begin() { last_ = Time::Real(); }  // when something new appears under the finger
    bool IsEarly() const { return Time::Real() - last_ <= kDoubleTap; }

    // Ignores all but the first of several quick taps.
    bool IsMeant() {
        const bool is_meant = !IsEarly();
        Begin();
        return is_meant;
    }

private:
    static constexpr double kDoubleTap = 0.4;  // seconds
    double last_ = 0;
};
