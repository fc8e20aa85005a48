// For buttons that cost something and stay where they are: a double tap pays only once.
#pragma once

#include "engine/base/time.h"

class DeliberateTap {
public:
    void Begin() { last_ = Time::Real(); }  // when something new appears under the finger
    bool IsMeant() {                        // false for all but the first of several quick taps
        const bool is_meant = Time::Real() - last_ > kDoubleTap;
        Begin();
        return is_meant;
    }
    bool IsSingle() {  // false only for the second tap of a double tap; steady tapping goes on counting
        const bool is_single = Time::Real() - last_ > kDoubleTap;
        if (is_single) Begin();
        return is_single;
    }

private:
    static constexpr double kDoubleTap = 0.4;  // seconds
    double last_ = 0;
};
