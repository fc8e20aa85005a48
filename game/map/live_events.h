// The live events and deals: what opens them, by the icon beside the map or by themselves. Each runs as a
// timed bonus (game/data/items/time_bonus.h) and is called by the item that started it.
#pragma once

#include "game/data/items/time_bonus.h"

struct LiveEvent {
    int item_id = 0;
    int place = 0;                           // among the icons beside the map: the lowest is on top
    void (*open)(int item_id) = nullptr;     // a tap on the icon
    void (*come_up)(int item_id) = nullptr;  // by itself, once the item was gained and the map is free
    bool returns = false;                    // comes up again at each start while it runs
};

namespace LiveEvents {

const LiveEvent* Find(int item_id);  // nullptr: a booster, a deal of the store, or no event at all
void Open(int item_id);              // what a tap on its icon does
int PlaceOf(const GameCoreData::t_time_bonus_data& running);

// Starts an event for this time and shows it. What runs already goes on as it is.
void Start(int item_id, float minutes);

// Gives and shows what the player has reached on the Road of Hours since the last time.
void PayRoad();

}  // namespace LiveEvents
