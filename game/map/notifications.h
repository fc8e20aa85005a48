// Messages of the device while the game is closed: the energy is full, a flag pays again. Whenever the game
// may be left they are planned anew, for the state in which it is left.
#pragma once

#include "game/map/feature.h"

class MapNotifications : public MapFeature {
public:
    using MapFeature::MapFeature;

    void NotificationSchedule() const;  // takes the old ones back
};
