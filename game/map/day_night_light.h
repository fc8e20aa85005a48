// The light of the map. Night is a picture of its own that lies over the day and fades in.
#pragma once

#include "game/data/springs.h"
#include "game/map/feature.h"

class MapDayNight : public MapFeature {
public:
    explicit MapDayNight(MapZoom& map);

    void SetNight() { ForceSetK(1); }
    void ForceSetK(float k);                   // 0 day, 1 night; at once
    void SetK(float k) { night_.SetGoal(k); }  // glides there
    void Eclipse(float k) { eclipse_ = k; }    // a film makes it as dark as this, for a while
    void Step();                               // every frame

private:
    GameCoreData::t_spring night_;
    float eclipse_ = 0, darkness_ = 0;  // as the film wants it, and as it is
    float shown_ = 2;                   // what the map shows: nothing yet
};
