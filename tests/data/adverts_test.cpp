#include "game/data/daily/adverts.h"

#include <gtest/gtest.h>

#include "tests/data/clock.h"

using namespace GameCoreData;

TEST(Adverts, PayFourTimesADayWithLongerPauses) {
    double now = 1000;
    SetClock(20000, now);
    EXPECT_EQ(AdsGetTimeUntilAvailable(), 0);
    for (const double pause : {720, 1200, 1800}) {
        AdsWasUsed();
        EXPECT_EQ(AdsGetTimeUntilAvailable(), pause);
        SetClock(20000, now += pause);
        EXPECT_EQ(AdsGetTimeUntilAvailable(), 0);
    }
    AdsWasUsed();
    EXPECT_EQ(AdsGetTimeUntilAvailable(), 86400 - now) << "tomorrow";
    AdsWasUsed();  // none is left
    SetClock(20001, now);
    EXPECT_EQ(AdsGetTimeUntilAvailable(), 0);
    AdsWasUsed();
    SetClock(20001);
    EXPECT_EQ(AdsGetTimeUntilAvailable(), 720) << "the clock was set back";
}
