// The device's reminders while the game is closed: the energy is full, a flag pays again. They are planned
// anew whenever the player may leave the game.
#pragma once

#include "game/map/feature.h"

class MapNotifications : public MapFeature {
public:
    using MapFeature::MapFeature;

    void NotificationSchedule() const;  // replaces the planned reminders
    void Step();                        // every frame: keeps them true, should the game be killed

private:
    float next_in_ = 0;  // seconds
};
