// The map's light. The night is a second picture that fades in over the day's.
#pragma once

#include "game/map/feature.h"

class MapDayNight : public MapFeature {
public:
    using MapFeature::MapFeature;

    void ForceSetK(float k) { night_ = k; }  // 0 day, 1 night
    void Eclipse(float k) { eclipse_ = k; }  // darkens the map for a film; 0 ends it
    void Step();                             // every frame

private:
    float night_ = 0;
    float eclipse_ = 0, darkness_ = 0;  // the darkness that a film asked for, and the current one
    float shown_ = 2;                   // the value that the map shows; 2: none yet
};
