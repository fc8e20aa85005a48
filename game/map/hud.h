// The frame around the map: counters, bars, badges and buttons, and the marks of the map's places.
#pragma once

#include "game/map/feature.h"

class MapHud : public MapFeature {
public:
    using MapFeature::MapFeature;

    void Bind() {}                                 // finds its objects, as the map wakes
    void UpdateHUD() {}                            // after any change of what it shows
    void UpdateWidgets() {}                        // after any change of the screen or of what stands in it
    void HUDBtnUpdateCounters() {}

    void MapHudShow(bool /*force*/) {}             // not while a window is open, unless forced
    void MapHudHide() {}

    void StepCounters() {}                         // numbers that run to their new value
    void StepJournalBadge() {}
};
