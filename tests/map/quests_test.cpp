// Quests on the map, from the first word about them to their reward.
#include <gtest/gtest.h>

#include "engine/input/pointer.h"
#include "game/data/device.h"
#include "game/data/inventory.h"
#include "game/data/map_progress.h"
#include "game/data/passes.h"
#include "game/data/services.h"
#include "game/data/tasks.h"
#include "game/map/map_zoom.h"
#include "game/map/registry.h"
#include "game/map/tasks.h"
#include "game/save/progress.h"
#include "tests/driver/driver.h"
#include "tests/driver/session.h"
#include "tests/engine/samples.h"

using namespace GameCoreData;

namespace {

constexpr int kVisitorsBook = 201001007, kDecree = 201001009, kNightQuest = 210014002;
constexpr int kBook = 5201;  // item

struct Quests : testing::Test {
    const TestFolder folder;

    void Play(const std::function<void(Driver&, MapZoom&)>& play) const {
        Session([&] {
            Driver game({.app = {.drawing = false}, .scene = "Map", .save_folder = folder / "saves"});
            game.Play(1);
            play(game, *GetMapZoom());
        });
    }
};

// The player leaves again and again, a little later each time.
TEST_F(Quests, GoOnWhereverTheGameWasLeft) {
    Play([](Driver&, MapZoom& map) {
        map.tasks.TaskAddDelayed(kVisitorsBook, false);
        InvAdd(kBook, 1);
        InvRemove(kGold, Gold);
        Progress::Save();
    });
    for (int visit = 0; visit < 12; visit++) {
        Play([visit](Driver& game, MapZoom&) { game.Play(0.2 * visit); });
    }
    Play([](Driver& game, MapZoom&) {
        EXPECT_TRUE(game.WaitUntil([] {
            const std::string_view top = GetTopWindow();
            if (!top.empty()) CallOperation(Text::Cat(top, ".BtnBack"), {});
            return TaskIsActive(kDecree);
        }));
        EXPECT_TRUE(TaskIsAccomplished(kVisitorsBook));
        EXPECT_EQ(Gold, 100);  // its reward
        ASSERT_EQ(map_progress.TaskAnimeList.size(), 1u);
        EXPECT_EQ(map_progress.TaskAnimeList[0].task_id, kDecree);
    });
}

TEST_F(Quests, OfTheOtherHalfOfTheDayHoldNobodyUp) {
    Play([](Driver& game, MapZoom& map) {
        map.tasks.TaskAddDelayed(kNightQuest, false);
        map.tasks.TaskAddDelayed(77, false);  // nobody knows it
        game.Play(3);
        EXPECT_FALSE(TaskIsActive(kNightQuest));
        EXPECT_TRUE(map.registry.CanNewWindowBeOpened(CNWBO_ALL));
        NightMode = true;
        EXPECT_FALSE(map.registry.CanNewWindowBeOpened(CNWBO_ALL));
        EXPECT_TRUE(game.WaitUntil([] { return TaskIsActive(kNightQuest); }));
    });
}

// However many wait beside the map, the buttons below them answer.
TEST_F(Quests, LeaveTheWayToTheOtherSideFree) {
    Play([](Driver& game, MapZoom&) {
        for (const int quest :
             {201001011, 201001012, 201001013, 201001014, 201001015, 201001016, 201001017}) {
            TaskAdd(quest);
        }
        game.Play(20);
        ASSERT_EQ(map_progress.TaskAnimeList.size(), 7u);
        for (const auto& [width, height] : {std::pair(1280, 720), {1024, 768}, {768, 1024}}) {
            SCOPED_TRACE(Text::Cat(width, " x ", height));
            game.Resize(width, height);
            game.Play(2);
            const std::string form = width > height ? "H" : IsMobileSquare() ? "V/iPAD" : "V/iPHONE";
            const Object moon =
                Object::Find(Text::Cat("MAP&HUD/HUD/", form, "/HUD_BOTTOM/HUDBTN_CANDLE/root/icon_night"));
            EXPECT_EQ(Pointer::Under(Driver::PlaceOf(moon)).front().Path(), moon.Path());
        }
    });
}

}  // namespace
