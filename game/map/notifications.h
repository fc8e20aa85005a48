// Messages of the device while the game is closed: the energy is full, a flag pays again.
#pragma once

#include "game/map/feature.h"

class MapNotifications : public MapFeature {
public:
    using MapFeature::MapFeature;

    void NotificationSchedule();  // takes the old ones back and plans anew
};
