// Access to the icons of live events (event_column.h) for the rest of the game.
#pragma once

#include "game/map/feature.h"

class HUDEventIcons;

class MapEventIcons : public MapFeature {
public:
    using MapFeature::MapFeature;

    void MakeIconVisible(int event_id);     // scrolls the column to the icon
    void FlyTo(int event_id, Object what);  // `what` flies from its window to the icon and is destroyed there

    // The place, on the canvas, of an icon that the platform draws for its deal. Far off the screen while
    // there is none.
    struct DealIcon {
        Vec2 place{100000, 100000};
        Object icon;
    };
    DealIcon HUDEventDealsIconGetPos(int pos_id) const;

private:
    Ref<HUDEventIcons> Column() const;  // the one of the current orientation
    Routine Fly(int event_id, Object what);
};
