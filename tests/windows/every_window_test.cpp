// Every window answers to a press only once the player could see what it hits.
#include <set>

#include "engine/app/overlay.h"
#include "engine/input/pointer.h"
#include "game/data/ids/item_ids.h"
#include "game/data/ids/task_kinds.h"
#include "game/data/ids/trigger_ids.h"
#include "game/data/player/device.h"
#include "game/data/services.h"
#include "game/data/story/map_characters.h"
#include "game/data/story/triggers.h"
#include "game/map/launcher.h"
#include "game/map/quests/tutorial.h"
#include "tests/driver/newcomer.h"
#include "tests/hidden_object/searching.h"

using namespace GameCoreData;

namespace {

struct Case {
    std::string_view name;
    void (*open)();
    bool in_a_search = false;
    friend void PrintTo(const Case& window, std::ostream* out) { *out << window.name; }
};
constexpr Case kWindows[] = {
    {"Options", [] { Launcher::PrefabWndOptions(); }},
    {"Legal", [] { Launcher::PrefabWndLegal(); }},
    {"YesNo", [] { Launcher::PrefabWndYesNo("", "WndExitGameQ", "BUTTON_YES", "BUTTON_NO", {}, {}); }},
    {"Directory", [] { Launcher::PrefabWndDirectory(3001); }},
    {"Task", [] { Launcher::PrefabWndTask(201001012, true); }},
    {"Dialog", [] { Launcher::PrefabWndDialog(1, "T201001007_DESC", 0, "", 0, false); }},
    {"ItemZoom", [] { Launcher::PrefabWndItemZoom(2, 0, 0, false); }},
    {"News", [] { Launcher::PrefabWndNews(); }},
    {"LevelUp", [] { Launcher::PrefabWndLevelUp(); }},
    {"HuntPlace", [] { Launcher::PrefabWndHuntPlace(4, 0); }},
    {"MonsterDayWait",
     [] {
         MapCharStageInteracted(14);
         Launcher::PrefabWndMonsterDayWait(14, "MAPDLG_GARDENMAN_LATER");
     }},
    {"PoisonPlace", [] { Launcher::PrefabWndPoisonPlace(1, 1); }},
    {"DayNight", [] { Launcher::PrefabWndDayNight(); }},
    {"RankUp", [] { Launcher::PrefabWndRankUp(1, 2); }},
    {"FactionChoice", [] { Launcher::PrefabWndFactionChoice(1, TaskID::kCrown, TaskID::kFeather); }},
    {"Factions", [] { Launcher::PrefabWndFactions(); }},
    {"FactionsInfo", [] { Launcher::PrefabWndFactionsInfo(1); }},
    {"FlagWait", [] { Launcher::PrefabWndFlagWait(2); }},
    {"HOStart", [] { Launcher::PrefabWndHOStart("HO1", false); }},
    {"HOActivate", [] { Launcher::PrefabWndHOActivate(2); }},
    {"HOActivateFactions", [] { Launcher::PrefabWndHOActivateFactions(7); }},
    {"ChangeGameMode", [] { Launcher::PrefabWndChangeGameMode(1); }},
    {"Inventory", [] { Launcher::PrefabWndInventory(1); }},
    {"Shop", [] { Launcher::PrefabWndShop(6); }},
    {"ShopHint", [] { Launcher::PrefabWndShopHint(Launcher::HelperFor::NextSearch, ChronometerItemID); }},
    {"Bank", [] { Launcher::PrefabWndBank(false); }},
    {"NoCrystalGold", [] { Launcher::PrefabWndNoCrystalGold(Launcher::ShortOf::Gold); }},
    {"AddEnergy", [] { Launcher::PrefabWndAddEnergy("HO1", 20); }},
    {"Collection", [] { Launcher::PrefabWndCollection(); }},
    {"Charging", [] { Launcher::PrefabWndCharging(200); }},
    {"Lottery", [] { Launcher::PrefabWndLottery(); }},
    {"BattlePass", [] { Launcher::PrefabWndBattlePass(); }},
    {"LoginReward", [] { Launcher::PrefabWndLoginReward(); }},
    {"Treasury",
     [] {
         InvSet(ItemID::kFirstChestKey, 1);
         Launcher::PrefabWndTreasury();
     }},
    {"MMG", [] { Launcher::PrefabWndMMG(); }},
    {"Journal", [] { Launcher::PrefabWndJournal(); }},
    {"ServerRating", [] { Launcher::PrefabWndServerRating(); }},
    {"PlayerInfo", [] { Launcher::PrefabWndPlayerInfo(); }},
    {"HOPause", [] { Launcher::PrefabWndHOPause(); }, true},
    {"HOExit", [] { Launcher::PrefabWndHOExit(); }, true},
    {"TimeOver", [] { Launcher::PrefabWndTimeOver(false); }, true},
};

struct EveryWindow : Searching, testing::WithParamInterface<Case> {
    // Each button only counts its presses from now on.
    std::vector<Vec2> Buttons() {
        std::vector<Vec2> places;
        presses.clear();
        for (const Newcomer::Touchable& button : Newcomer::LookAround()) {
            if (!Pointer::Listens(button.object, PointerEvent::Click)) continue;
            for (const PointerEvent event : {PointerEvent::Down, PointerEvent::Up, PointerEvent::Click})
                Pointer::Forget(button.object, event);
            Pointer::Listen(button.object, PointerEvent::Click,
                            [this](const PointerInfo& info) { presses.insert(info.object.Path()); });
            places.push_back(button.place);
        }
        return places;
    }
    void PressAll(const std::vector<Vec2>& places) {
        using Kind = Input::Event::Kind;
        for (const Kind kind : {Kind::FingerDown, Kind::FingerUp}) {
            int finger = 1;
            for (const Vec2 place : places) Overlay::Post({.kind = kind, .finger = finger++, .place = place});
            game.Play(0.05);
        }
    }
    std::multiset<std::string> presses;
};

}  // namespace

TEST_P(EveryWindow, TakesPressesOnceItIsSeen) {
    for (const int lesson : {TriggerID::kLettersLesson, TriggerID::kModesLesson}) TriggerSet(lesson);
    GetParam().in_a_search ? Begin(1, HOGameMode::TEXT) : game.Play(0.5);
    GetParam().open();
    game.Play(0.2);
    PressAll(Buttons());
    EXPECT_EQ(presses.size(), 0);
    game.Play(0.4);
    if (PointerIsOpen()) GetWndTutorial()->Close();
    const std::vector<Vec2> buttons = Buttons();
    ASSERT_FALSE(GetTopWindow().empty() || buttons.empty());
    PressAll(buttons);
    EXPECT_EQ(presses.size(), buttons.size());
}

INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWindows),
                         [](const auto& window) { return std::string(window.param.name); });

// "Continue" lies over "Settings".
TEST_F(Searching, ASecondQuickTapDoesNotHitWhatLiesBelow) {
    Begin(1, HOGameMode::TEXT);
    Launcher::PrefabWndHOPause();
    game.Play(1);
    Launcher::PrefabWndOptions();
    game.Play(1);
    const Vec2 place = Driver::PlaceOf(Object::Find("WndOptions/H/root/window/button_continue"));
    for (int tap = 0; tap < 2; tap++) {
        game.Tap(place);
        game.Play(0.1);
    }
    game.Play(1);
    EXPECT_EQ(GetTopWindow(), "HO_PAUSE");
}

TEST_F(Searching, ATurnPutsNoButtonUnderAHandThatPresses) {
    Launcher::PrefabWndOptions();
    game.Play(1);
    game.Resize(720, 1280);
    const Vec2 place = Driver::PlaceOf(Object::Find("WndOptions/V/root/window/button_continue"));
    EXPECT_FALSE(Pointer::Counts(place));
    game.Play(0.5);
    EXPECT_TRUE(Pointer::Counts(place));
}
