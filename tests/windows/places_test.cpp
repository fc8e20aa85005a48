// A poisoned place is cured with the items that its window asks for.
#include <gtest/gtest.h>

#include "game/data/encounters.h"
#include "game/data/inventory.h"
#include "game/map/encounters/encounters.h"
#include "game/map/launcher.h"
#include "game/map/map_zoom.h"
#include "tests/driver/driver.h"
#include "tests/engine/samples.h"

TEST(Places, GetWellOnceForTheirCure) {
    using namespace GameCoreData;
    constexpr int kPlace = 1, kIllness = 1;
    const TestFolder folder;
    Driver game{{.app = {.drawing = false}, .scene = "Map", .save_folder = folder / "saves"}};
    game.Play(1);
    MapPoisons& poisons = GetMapZoom()->poisons;
    poisons.LockCheat(kPlace, kIllness);
    Launcher::PrefabWndPoisonPlace(kPlace, kIllness);
    game.Play(0.6);
    CallOperation("WndPoisonPlace.BtnUse", {});
    EXPECT_TRUE(poisons.IsLocked(kPlace));

    const t_invitem cure = PoisonGet(kIllness)->ItemReq.front();
    InvSet(cure.id, 2 * cure.count);
    for (int press = 0; press < 2; press++) CallOperation("WndPoisonPlace.BtnUse", {});
    EXPECT_FALSE(poisons.IsLocked(kPlace));
    EXPECT_EQ(InvGetCount(cure.id), cure.count);
}
