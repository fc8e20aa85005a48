// The map's light. The night is a second picture that fades in over the day's.
#pragma once

#include "game/data/tools/springs.h"
#include "game/map/feature.h"

class MapDayNight : public MapFeature {
public:
    explicit MapDayNight(MapZoom& map);

    void SetNight() { ForceSetK(1); }
    void ForceSetK(float k);                   // 0 day, 1 night; without a transition
    void SetK(float k) { night_.SetGoal(k); }  // with a transition
    void Eclipse(float k) { eclipse_ = k; }    // darkens the map for a film; 0 ends it
    void Step();                               // every frame

private:
    GameCoreData::t_spring night_;
    float eclipse_ = 0, darkness_ = 0;  // the darkness that a film asked for, and the current one
    float shown_ = 2;                   // the value that the map shows; 2: none yet
};
