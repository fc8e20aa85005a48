// The column of live events and offers beside the map.
#pragma once

#include "game/map/feature.h"

class MapEventIcons : public MapFeature {
public:
    using MapFeature::MapFeature;

    void UpdateWidgets();
    void EventForceRedrawOneSecond();
    Object GetEventGO(int event_id, int oid) const;  // its icon, while it is shown
    void FlyTo(int event_id, Object what);           // it leaves its window for the icon, and ends there
    void MakeIconVisible(int event_id);              // scrolls there
};
