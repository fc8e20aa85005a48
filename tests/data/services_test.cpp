#include "game/data/services.h"

#include <gtest/gtest.h>

#include "tests/data/clock.h"

namespace GameCoreData {

TEST(OpenWindows, TheLastOneShownIsOnTop) {
    for (const char* name : {"A", "MAPHUD", "B", "A"}) ShowUiElement(name, "Windows", true);
    for (const char* name : {"HO_HUD_TOP", "HO_LOADING", "HO_PAUSE"}) ShowUiElement(name, "HO", true);
    ShowUiElement("M3_HUD", "M3", true);
    EXPECT_EQ(lstOpenWindows, (std::vector<std::string>{"A", "B", "HO_PAUSE"}));
    HideUiElement("HO_PAUSE", "HO", true);
    HideUiElement("A", "Windows", true);
    EXPECT_TRUE(IfOpenAndTopWindow("B"));
}

TEST(Clock, DaysChangeAtMidnight) {
    SetClock(739583, 86399.9);
    FirstDayGameStarted = 739580;
    EXPECT_EQ(GetPlayerLifeTimeDay(), 3);
    SetClock(739584, 0.1);
    EXPECT_EQ(GetPlayerLifeTimeDay(), 4);
}

}  // namespace GameCoreData
