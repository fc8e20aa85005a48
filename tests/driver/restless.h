// A newcomer whom life interrupts: between his taps the phone is turned, sleeps for days, has its clock set
// back or speaks another language, and fingers and the back key hit whatever is there.
#pragma once

#include "tests/driver/newcomer.h"

class Restless {
public:
    Restless(Driver& game, uint64_t seed) : game_(game), player_(game, seed), chance_(~seed) {}

    // What he did, or what happened to him.
    std::string Act() { return chance_.Chance(0.6f) ? player_.Act() : "! " + BeInterrupted(); }

    // Answers whatever covers the map, then drags it and opens the bag. Says what he can't do; "": he is free.
    std::string WhyLockedOut();

private:
    std::string BeInterrupted();
    std::string TapAnything();
    std::string Turn();
    std::string Sleep();
    std::string UseTwoFingers();
    std::string SpeakAnotherLanguage();
    std::string PressBack();
    Vec2 Anywhere();

    Driver& game_;
    Newcomer player_;
    RandomSource chance_;
};
