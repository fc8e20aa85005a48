// A level that covers the map: a search, a board or a puzzle. This class is the frame that all kinds share, from
// the loading screen to the way back to the map. What differs is what a kind answers, see below. The windows
// around a level (pause, leaving, loss, win) call every Level; only the running one acts.
//
//   Launch -> loading screen -> Prepare -> the scene loads -> Attach, SetUp -> Begin -> Play, every frame
//   -> Win, pays at once -> windows -> Clear
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "game/data/items/item_lists.h"
#include "game/data/places/game_modes.h"
#include "game/flow/media/sounds.h"

class Level : public Component {
public:
    enum class FSMState {
        None,
        Loading,
        TutorialScroll,  // moves the room to show that it is larger than the screen
        Task,            // tells what is to be done
        TutorialZoomIn,
        HO,  // is being played
        HintShop,
        Options,
        Pause,
        TimeOver,  // or out of moves
        Exit,
        Loss,
        LevelUp,
        Win
    };

    std::string LevelName;  // the level's scene, such as "HO1"; empty if none is loaded

    FSMState GetState() const { return state; }
    bool IsInLevel() const { return state != FSMState::None; }  // until the map is shown again
    bool HOIsStarted() const { return state == FSMState::HO && !loaded_at_; }
    virtual int ID() const = 0;  // its location, or a puzzle's number; 0 while none runs
    // The level hides the whole map for at least another second: the map's pictures may be unloaded.
    bool CoversMap() const { return HOIsStarted() || state == FSMState::Pause; }
    virtual std::string_view CostOfLeaving() const { return "UI_EXIT_TEXT"; }  // term
    virtual bool IsBtnClosePresent() const { return true; }   // false: a lesson that can't be left
    virtual std::string ReportedMode() const { return "0"; }  // in reports of lessons
    virtual int ReportedNumber() const { return 0; }          // the same: of the board

    // `boosters` are taken from the inventory. `paid` was taken already; it is given back if the level can't load.
    void Launch(std::string_view level_name, const std::vector<int>& boosters = {},
                const std::vector<GameCoreData::t_invitem>& paid = {});
    void BtnPreLoad(std::string_view level_name);  // the two halves of a launch: shows the loading screen
    void BtnLoad(std::string_view level_name, const std::vector<int>& boosters);  // loads the level behind it

    // ---- Buttons, of the level and of the windows around it
    virtual void BtnPause();
    void BtnResume();
    void BtnCloseHO();  // asks the player whether to leave
    void BtnExitCancel();
    void BtnExitSure();
    int GetChronoPrice() const;  // of more time or moves, in crystals
    bool BtnTimeOverBuy();       // true if it was paid; then the level goes on
    void BtnTimeOverExit();
    void BtnCloseLoss();
    void BtnRetry();
    virtual void BtnLevelUpOK();
    virtual void BtnWinOK();
    void AppPauseRequest() { BtnPause(); }            // the player left the app
    virtual void ShopHintClose();                     // the quick shop for helpers was closed
    virtual void UpdateHintData() {}                  // the number of helpers has changed
    virtual void ExecuteShopHint(int /*item_id*/) {}  // this helper was just bought: use it
    virtual void OrientationChanged() {}

    Level();

    // The report of a level that was not won. Empty: prepares it, for when the game is closed.
    void LogQuantumEnd(std::string_view result);

    void Update() override;
    void OnScreenChanged() override { OrientationChanged(); }
    void OnFocus(bool focused) override { OnPause(!focused); }
    void OnPause(bool paused) override;

protected:
    // ---- What a kind of level answers
    struct Kind {
        std::string_view covers;        // its name in the map's registry, such as "Map::HO"
        std::string_view reports = {};  // its axis in reports, such as "AllHOGScenes"; empty: isn't reported
        std::string_view offers = {};   // its name in placements of offers, such as "hog"
    };
    struct Played {
        int done = 0, of = 0;
        float seconds = 0;
    };
    virtual Kind GetKind() const = 0;
    virtual void Prepare(std::string_view level_name) = 0;  // forgets the last level; sets ID()
    virtual std::string SceneOf(std::string_view level_name) const { return std::string(level_name); }
    virtual bool IsBoosterFree(int /*item*/) const { return false; }
    virtual bool Attach(const Object& canvas) = 0;  // takes its content out of the scene's "TestCanvas"
    virtual bool SetUp() = 0;  // moves on to the state in which it begins; false: nothing can be played
    virtual void Begin() {}    // the loading screen is gone
    virtual void Play() = 0;   // every frame from then on, in all states
    virtual void Clear() = 0;  // takes down what it has put up
    // Fills `rewards_` and does what a win brings; true if the place has reached a new rank.
    virtual bool Win() = 0;
    virtual Object PaidAt() const { return {}; }  // where rewards start; empty: at the location
    virtual void GoOn() {}                        // with more time or moves
    virtual bool CanBePaused() const { return state == FSMState::HO; }
    virtual bool CanBeLeft() const { return state == FSMState::HO; }
    virtual std::string LossCode() const { return "manual_exit"; }
    virtual void Again(std::string_view level_name);    // after "Retry"
    virtual int ReportedPlace() const { return ID(); }  // the location that reports name
    virtual Played GetPlayed() const { return {}; }     // for reports
    virtual void ReportDetails(bool /*success*/, std::string_view /*outcome*/) {}
    virtual void PrepareDetails() {}  // the same, if the game is closed

    // ---- What a kind of level may call
    void DoSuccess();  // it is won: pays, saves, shows the windows
    // What winning in a place sets in motion: its mastery, its rewards, quests, illness, cracks, offers, reports.
    // Fills `rewards_`; true if the place has reached a new rank.
    bool WinPlace(const std::vector<GameCoreData::t_ho_inv_item>& found, std::string_view outcome,
                  GameCoreData::HOAnomalyType anomaly = GameCoreData::HOAnomalyType::None);
    void DoUnload();  // back to the map

    FSMState state = FSMState::None;
    std::vector<int> boosters_;                         // chosen in the briefing
    std::vector<GameCoreData::t_ho_inv_item> rewards_;  // of the win

private:
    Routine LoadBehindScreen(std::string level_name, std::vector<int> boosters);
    Routine LoadYourAsyncScene();
    bool AttachScene();
    void StepLoading();
    void GiveUp();
    void ReportBegin() const;
    void ReportEnd(bool success, std::string_view outcome);

    std::string launched_;  // the name with which it was launched
    std::vector<GameCoreData::t_invitem> paid_;
    double loaded_at_ = 0;  // when the scene had loaded; 0 before, and after the loading screen
    float leaves_in_ = 0;   // seconds until the player returns to the map; 0: not leaving
    bool is_away_ = false;  // the player left the app before the level could be paused
    AudioListSource audio_applause_;
};

namespace Levels {

std::vector<Ref<Level>> All();  // those that exist, searches first
Ref<Level> Running();
Ref<Level> Of(int location_id);  // that is played there; made when it doesn't exist yet

template <class... Parameters, class... Values>
void Tell(void (Level::*what)(Parameters...), const Values&... values) {
    for (const Ref<Level>& level : All()) {
        if (level) ((*level).*what)(values...);
    }
}

}  // namespace Levels
