// The column of live events and offers beside the map.
#pragma once

#include "game/map/feature.h"

class MapEventIcons : public MapFeature {
public:
    using MapFeature::MapFeature;

    void UpdateWidgets();
    void EventForceRedrawOneSecond();
    Object GetEventGO(int event_id, int oid) const;  // its icon, while it is shown
    void MakeIconVisible(int event_id);              // scrolls there
};
