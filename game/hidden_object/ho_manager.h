// One search, from its loading screen to what it pays: the controller of the frame around the room, on the
// object "HO_HUD". It waits beside the screen while the map is played.
//
//   BtnPreLoad, BtnLoad -> the room loads -> SetUp chooses what is searched -> the task is told -> play
//   -> found, or out of time, or left -> the room unloads
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/template/forms.h"
#include "game/data/controllers.h"
#include "game/data/springs.h"
#include "game/hidden_object/arrows.h"
#include "game/hidden_object/boosters.h"
#include "game/hidden_object/clock.h"
#include "game/hidden_object/finds.h"
#include "game/hidden_object/search.h"
#include "game/hidden_object/search_list.h"
#include "game/hidden_object/thermometer.h"
#include "game/map/level.h"
#include "game/ui/swipe.h"

class HOManager : public Level, public SwipedLeftRight {
public:
    static constexpr int kFrameOrder = 50;  // after the map, before windows

    enum class FSMState {
        None,
        Loading,
        TutorialScroll,  // the room moves, to show that it is larger than the screen
        Task,            // how much is to be found
        TutorialZoomIn,
        HO,        // play
        HintShop,  // the quick shop is open
        Options,
        Pause,
        TimeOver,
        Exit,
        Loss,
        LevelUp,
        Win
    };

    std::string LevelName;  // "HO1"; empty while none runs
    Search search;
    std::vector<GameCoreData::t_invitem> paid;  // for this play; comes back if its room can't be shown
    HOClock clock{*this};
    HOList list{*this};
    HOFinds finds{*this};
    HOBoosters boosters{*this};
    HOThermometer thermometer{*this};
    HOArrows arrows{*this};

    FSMState GetState() const { return state; }

    // ---- Begin. The first shows the loading screen, the second spends the boosters and loads the room.
    void BtnPreLoad(std::string_view level_name) override;
    void BtnLoad(std::string_view level_name, const std::vector<int>& BriefBoosterActiveList) override;

    // ---- Play
    void HOItemClick(Object item, bool hint_used);  // a thing was tapped, or taken by a booster
    Object ThingAt(Vec2 pixels) const;              // what is searched there, if anything
    void SelectNextItemToFind(int slot);            // what waits takes the place of what was found
    int GetAnotherPairItem() const;                 // the partner of the one that was chosen, or -1
    void OpenShop(int item_id);
    void LogHintItem(const Search::Thing& thing) { LogOnce(log_hinted_, thing); }

    // ---- Asked by windows and sequences
    bool IsInLevel() const override { return search.place != 0; }
    int ID() const override { return search.place; }
    bool CoversMap() const override { return HOIsStarted() || state == FSMState::Pause; }
    bool HOIsStarted() const { return state == FSMState::HO && room_there_at_ == 0; }
    bool HOIsAllFound() const { return search.found >= search.count; }  // soon it is won
    bool HOIsModePairs() const { return search.IsPairs(); }
    bool IsBtnClosePresent() const override { return !IsInLevel() || search.IsTimed(); }
    void ForceLocationIsBigger();
    void ScrollFocusOn(std::string_view item);
    void ClickOn(std::string_view item);

    // ---- Buttons
    void BtnHintLo() { boosters.Press(HOBoosters::Magnifier); }
    void BtnHintTolv() { boosters.Press(HOBoosters::Tolv); }
    void BtnHintThermo() { boosters.Press(HOBoosters::Thermometer); }
    void BtnHintChrono() { boosters.Press(boosters.ChronoSlot()); }
    void BtnHintDimTorch() { boosters.Press(boosters.TorchSlot()); }
    void BtnHintBrightLantern() { boosters.Press(HOBoosters::BrightLantern); }
    void BtnHOFoundItem(int slot) { finds.Open(slot); }
    void BtnFoundListL() { finds.Scroll(1); }
    void BtnFoundListR() { finds.Scroll(-1); }
    void BtnDebugHighlightAll();
    void BtnDebugSolve();
    void BtnPause() override;
    void BtnResume() override;
    void BtnCloseHO() override;
    void BtnExitCancel() override;
    void BtnExitSure() override;
    void BtnCloseLoss() override;
    void BtnRetry() override;
    void BtnWinOK() override;
    void BtnLevelUpOK() override;
    void BtnTimeOverExit();
    bool BtnTimeOverBuy();  // true: play goes on
    bool BtnTimeOverUse(bool in_tutorial);
    int GetChronoPrice() const;  // crystals for some more time
    void AppPauseRequest() override { BtnPause(); }
    void ShopHintClose() override;
    void UpdateHintData() override { boosters.UpdateHintData(); }
    void ExecuteShopHint(int item_id) override { boosters.ExecuteShopHint(item_id); }
    void OrientationChanged() override;

    void LogQuantumEnd(std::string_view result);  // empty: what to report if the game ends now

    void OnSwipeLeft(float way) override { finds.Scroll(-way / 100); }
    void OnSwipeRight(float way) override { finds.Scroll(way / 100); }

    void Update() override;
    void OnPause(bool paused) override;
    void OnScreenChanged() override { OrientationChanged(); }

    // ---- The frame around the room, for the features
    const FormObject timer_back_{*this, "TOP_PANEL/TOP/timer_back"};
    const FormObject list_center_{*this, "BOTTOM_PANEL/BOTTOM/MIDDLE/offset/textCenter"};
    const FormObject list_lines_{*this, "BOTTOM_PANEL/BOTTOM/MIDDLE/offset/text_delimiters"};
    const FormObject list_dots_{*this, "BOTTOM_PANEL/BOTTOM/MIDDLE/offset/cont_delimiters"};
    const FormObject list_zone_{*this, "BOTTOM_PANEL/BOTTOM/MIDDLE/offset/HO_listattach_zone"};
    const std::array<FormPart<HOItemListText>, 6> list_texts_;
    const std::array<FormObject, Search::kShown> list_backs_;

    HOManager();

private:
    // ---- ho_setup.cpp
    Routine LoadYourAsyncScene();
    bool AttachRoom();
    bool SetUp();  // false: there is nothing to search
    void GiveUp();
    void ReadMode(std::vector<std::string>& wanted);
    void SplitRoom();
    void TellTask();
    void LayHalves() const;
    void ShowLoading(float share);

    // ---- ho_manager.cpp
    void OnClickField(Vec2 pixels);
    bool CanBeFound(int item_id) const;
    void Found(int slot, Object item, bool hint_used);
    void StepOpening();
    void StepTime();
    void HOProgressBarUpdate();
    void ShowPlayHud();
    void LogShownItem(const Search::Target& target);
    static void LogOnce(std::vector<std::string>& log, const Search::Thing& thing);

    // ---- ho_ending.cpp
    void DoSuccess();
    void ExecuteSuccess();
    void Collect(const GameCoreData::t_reshopassitem& pass);
    void GoOnWithStory();
    void DoUnload();
    std::string LogResultCodeGet(bool if_win) const;
    void ReportEnd(bool success, std::string_view outcome);

    FSMState state = FSMState::None;
    GameCoreData::t_spring progress_bar_;
    double room_there_at_ = 0;      // the room was there; 0: it loads, or the loading screen is gone
    float task_told_for_ = 0;       // seconds for which the task is still told
    float unloads_in_ = 0;          // seconds until the map is back; 0: not yet
    float won_ = 0;                 // seconds since the last thing was found; 0: there are more
    bool is_over_ = false;          // and the player hasn't answered yet
    bool timeover_lesson_ = false;  // he sees it for the first time
    Vec2 scroll_lesson_;            // where the room was before it moved
    std::vector<GameCoreData::t_ho_inv_item> rewards_;
    std::vector<std::string> log_shown_, log_hinted_, log_found_;
    int found_effect_ = 0;  // eight take turns
    AudioListSource audio_found_, audio_nothing_, audio_applause_, audio_out_of_time_;
};
