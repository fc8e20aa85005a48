// What happens around the game: its pauses and its end, memory that runs short, the keyboard.
#pragma once

#include <string_view>

#include "game/map/feature.h"

// A level that is being played stops, as by its pause button. The levels define it.
void AppPauseRequest();

class MapApplication : public MapFeature {
public:
    using MapFeature::MapFeature;

    void NeverDieUpdate();   // every frame, also while the map is inactive
    void StepLevelReport();  // soon after a log-in, or progress from elsewhere
    void StepKeys();         // the back key asks before the game ends

    void OrientationChanged(bool turned);  // before windows and lists hear of it
    void OnFocus(bool focus);
    void OnPause(bool pauseStatus);
    void OnQuit();
    void OnLowMemory();
    void OnLowMemoryLo();  // also after a level: frees what nobody looks at

    void OpenURL(std::string_view url);  // outside of the game

    void CheckABStopped();  // at the start: the test of variants may have ended

private:
    void StepSaving();
    Routine AskWhetherStopped();

    bool has_warned_ = false;        // that the progress can't be stored
    double low_memory_at_ = 0;       // seconds since the start
    float reports_progress_in_ = 0;  // seconds until the social hub hears of the progress
};
