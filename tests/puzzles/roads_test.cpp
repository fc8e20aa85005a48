// Each puzzle can be won with fingers, whatever interrupts the player, and a win counts exactly once.
#include "game/data/inventory.h"
#include "game/data/map_progress.h"
#include "game/data/services.h"
#include "game/map/encounters/encounters.h"
#include "game/map/films/trailers.h"
#include "game/map/map_zoom.h"
#include "game/windows/window.h"
#include "tests/driver/session.h"
#include "tests/puzzles/playing.h"

using namespace GameCoreData;

namespace {

struct Which {
    const char *hud, *scene, *field;
    int id, task_kind;
};
void PrintTo(const Which& which, std::ostream* out) { *out << which.hud; }

constexpr Which kPuzzles[] = {{"MGFishing_HUD", "MG_fishing", "MG_fishing", 9982, 0},
                              {"MGMatchPairs_HUD", "MG_matchpairs", "MG_MatchPairs", 9981, 2},
                              {"MGUntie_HUD", "MG_untie", "MG_untie", 9980, 1},
                              {"MGTie_HUD", "MG_tie", "MG_tie", 9983, 0}};
constexpr int kQuests[] = {0, 210010003, 210010004};  // that ask for a win, by kind

class Puzzled : public testing::TestWithParam<Which> {
protected:
    const TestFolder folder;

    Program::Options Options(uint64_t player = 0) const {
        return {.app = {.drawing = false}, .scene = "Map", .save_folder = folder / Text::Cat(player)};
    }
    static PuzzlePlayer Player(Driver& game) {
        const Which& which = GetParam();
        return {game, which.hud, which.scene, which.field, which.id};
    }
    static void PlayToTheWin(const PuzzlePlayer& player) {
        for (int moves = 0; player.Wins() == 0 && moves < 60; moves++) player.Move();
    }
};

TEST_P(Puzzled, IsWonWithFingers) {
    Driver game(Options());
    const PuzzlePlayer player = Player(game);
    const int quest = kQuests[GetParam().task_kind];
    if (quest) lstTask = {quest};
    player.Begin();
    PlayToTheWin(player);
    ASSERT_EQ(player.Wins(), 1u);
    EXPECT_EQ(player.Puzzle()->GetState(), Level::FSMState::Win);
    ASSERT_TRUE(game.WaitUntil([] {
        const Ref<Window> window = Object::Find("HO_SUCCESS").Get<Window>();
        return window && window->IsOpen();
    }));
    game.Play(2);
    CallOperation("WndHOSuccess.BtnClose", {});
    ASSERT_TRUE(game.WaitUntil([&] { return !player.Puzzle()->IsInLevel(); }));
    EXPECT_FALSE(player.Board());
    EXPECT_TRUE(game.WaitUntil([&] { return !quest || TaskIsAccomplished(quest); }));
    EXPECT_EQ(player.Wins(), 1u);
}

TEST_P(Puzzled, EndsWellWhateverInterruptsIt) {
    for (const uint64_t seed : {1, 2, 3}) {
        Session([&] {
            Driver game(Options(seed));
            const PuzzlePlayer player = Player(game);
            player.Begin();
            RandomSource chance(seed);
            const auto anywhere = [&] {
                const Vec2 pixels = Screen::Pixels();
                return Vec2{chance.Real(0, pixels.x), chance.Real(pixels.y * 0.1f, pixels.y * 0.85f)};
            };
            const auto interrupt = [&] {
                switch (chance.Whole(0, 6)) {
                    case 0: return Screen::IsPortrait() ? game.Resize(1280, 720) : game.Resize(720, 1280);
                    case 1: {  // the app goes to the background in the middle of a drag
                        game.Touch(Input::Event::Kind::FingerDown, anywhere());
                        game.Play(0.1);
                        game.Touch(Input::Event::Kind::FingerMove, anywhere());
                        player.Puzzle()->OnPause(true);
                        Input::LetGo();
                        return game.Play(0.3);
                    }
                    case 2: return game.Press(Key::Escape);
                    case 3: return game.Drag(anywhere(), anywhere(), 0.2);
                    case 4: return game.Tap(anywhere());
                    default: return game.Play(0.1);
                }
            };
            for (int acts = 0; player.Wins() == 0 && acts < 400; acts++) {
                if (chance.Chance(0.3f)) interrupt();
                game.Play(chance.Real(0, 1));
                if (player.Puzzle()->GetState() == Level::FSMState::Pause) {
                    game.Play(0.5);
                    CallOperation("WndHOPause.BtnPlay", {});
                    game.Play(0.5);
                }
                if (player.Puzzle()->HOIsStarted()) player.Move();
            }
            EXPECT_EQ(player.Wins(), 1u) << seed;
            for (int acts = 0; acts < 12; acts++) {
                interrupt();
                game.Play(chance.Real(0, 0.5f));
            }
            for (int tries = 0; tries < 10 && player.Puzzle()->IsInLevel(); tries++) {
                game.Play(1);
                CallOperation("WndHOSuccess.BtnClose", {});
            }
            game.Play(2);
            EXPECT_FALSE(player.Puzzle()->IsInLevel())
                << seed << ": state " << static_cast<int>(player.Puzzle()->GetState()) << " below "
                << GetTopWindow();
            EXPECT_EQ(player.Wins(), 1u) << seed;
        });
    }
}

TEST_P(Puzzled, WinSurvivesTheEndOfTheGame) {
    const int quest = kQuests[GetParam().task_kind];
    Session([&] {
        Driver game(Options());
        const PuzzlePlayer player = Player(game);
        if (quest) lstTask = {quest};
        player.Begin();
        PlayToTheWin(player);
        game.Play(0.1);  // nothing of the celebration has been seen
        usleep(200000);  // time for the worker to save
        std::_Exit(testing::Test::HasFailure());
    });
    Session([&] {
        Driver game(Options());
        game.Play(5);
        EXPECT_EQ(Player(game).Wins(), 1u);
        EXPECT_FALSE(Player(game).Puzzle()->IsInLevel());
        EXPECT_TRUE(!quest || TaskIsAccomplished(quest) || !TaskIsActive(quest));
    });
}

// The creature keeps its present until its shadow is tied, and pays for it once.
TEST(LooseShadowOfTheNight, IsTiedForAPresent) {
    constexpr int kNibble = 1004, kBiscuit = 5534;
    const TestFolder folder;
    Driver game({.app = {.drawing = false}, .scene = "Map", .save_folder = folder / "saves"});
    const PuzzlePlayer player{game, "MGTie_HUD", "MG_tie", "MG_tie", 9983};
    game.Play(5);
    while (!MapHunts::IsShadowLoose(kNibble)) game.JumpClock(kSecondsPerDay);
    InvSet(kBiscuit, 1);
    const int gold = Gold;
    const auto give = [&] {
        GetMapZoom()->hunts.OpenTieHuntWindow(kNibble);
        game.Play(1);
        CallOperation("WndHuntPlace.BtnUse", {});
        ASSERT_TRUE(game.WaitUntil([&] { return player.Puzzle()->HOIsStarted(); }));
        game.Play(1.5);
    };
    give();
    EXPECT_EQ(InvGetCount(kBiscuit), 1);
    player.Puzzle()->BtnCloseHO();
    for (const char* button : {"WndHOExit.BtnExit", "WndHOLoss.BtnClose"}) {
        game.Play(1);
        CallOperation(button, {});
    }
    ASSERT_TRUE(game.WaitUntil([&] { return !player.Puzzle()->IsInLevel(); }));
    game.Play(1);
    EXPECT_EQ(InvGetCount(kBiscuit), 1);

    give();
    for (int moves = 0; player.Wins() == 0 && moves < 20; moves++) player.Move();
    EXPECT_EQ(InvGetCount(kBiscuit), 0);
    game.Play(5);
    CallOperation("WndHOSuccess.BtnClose", {});
    game.Play(12);
    EXPECT_EQ(Gold, gold + 120);
    EXPECT_FALSE(GetMapZoom()->trailers.NightMonsterIsVisible(kNibble));
}

INSTANTIATE_TEST_SUITE_P(All, Puzzled, testing::ValuesIn(kPuzzles),
                         [](const auto& which) { return std::string(which.param.scene); });

}  // namespace
