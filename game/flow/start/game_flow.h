// The way from the launch to the map, and what lives as long as the program: which windows are in use, which
// pictures may leave memory. On the object tagged "GAMEFLOW" of the scene "Start", which stays when its scene
// goes.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

class GameFlow : public Component {
public:
    // ---- The loading screen
    bool IsProgressBarFinished() const { return bar_is_full_; }  // the map may begin to live
    void SetLoadingProgress(float k);                            // 0 to 1
    void BtnPlay();                                              // away with it, once the map is there

    // ---- The "landing" offer, as the platform tells it. It has to be over before the game goes on.
    bool FirstTimeLandingPageShown = false;
    void LandingOfferOpened();
    void LandingOfferClosed();  // any offer

    void BtnGoOn() { go_on_ = true; }  // the player has read a message and plays on

    void ReloadMap() { Run(LoadMapAgain()); }  // by GameCoreData::ReloadMapScene

    // ---- Windows by the names of their objects. One that nobody uses stays until another one opens.
    void WindowLoad(std::string_view level_name);
    void WindowUnload(std::string_view level_name);
    void WindowCleanup(std::string_view level_name);  // all unused ones go, but this one

    // Takes the picture page from memory that was longest not seen, if that is so many seconds. False: there
    // is none.
    bool UnloadTextureNow(float unseen = 60);

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;
    void OnPause(bool paused) override { is_paused_ = paused; }

private:
    Routine Boot();
    Routine WaitForRoom();
    Routine OpenFirstWave();
    Routine OpenOrWait(std::string_view bundle_name);
    Routine ShowLandingOffer();
    Routine OpenSecondWave();
    Routine KeepAsking();
    Routine LoadMap();
    Routine FinishLoading();
    Routine LoadMapAgain();

    void ReportProgress(std::string_view event_name);
    void Tell(std::string_view term, std::string_view what = {});  // a message on the screen; empty: none

    bool offer_is_due_ = false;  // the landing offer was asked for and is not over yet
    bool bar_is_full_ = false;
    bool go_on_ = false;
    bool is_paused_ = false;
    std::vector<std::string_view> missing_;  // bundles that the map can begin without
    float loaded_share_ = 0;                 // how full the bar is
    int shown_percent_ = 0;                  // as last reported
    float unload_pictures_in_ = 0;           // seconds until a page may go
    int log_listener_ = 0;
    std::map<std::string, int, std::less<>> loaded_windows_;  // in use by so many
};

namespace GameCoreData {

Ref<GameFlow> GetGameFlow();  // empty when a scene runs alone

}  // namespace GameCoreData
