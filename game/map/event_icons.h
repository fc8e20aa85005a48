// The live events beside the map, for whoever isn't in their column (event_column.h).
#pragma once

#include "game/map/feature.h"

class HUDEventIcons;

class MapEventIcons : public MapFeature {
public:
    using MapFeature::MapFeature;

    void MakeIconVisible(int event_id);     // scrolls there
    void FlyTo(int event_id, Object what);  // it leaves its window for the icon, and ends there

    // The place that the column keeps for a deal that the platform draws, on the canvas; far outside while it
    // has none.
    struct DealIcon {
        Vec2 place{100000, 100000};
        Object icon;
    };
    DealIcon HUDEventDealsIconGetPos(int pos_id) const;

private:
    Ref<HUDEventIcons> Column() const;  // in the form that is shown
    Routine Fly(int event_id, Object what);
};
