// "+2" over the button of the HUD where something has arrived: one after the other, when nothing flies.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/item_lists.h"

class MapHud;

class ItemNotes {
public:
    void Add(std::string_view button, int item_id, int count);  // "HUDBTN_COLLECTION"
    void Step(const MapHud& hud);

private:
    struct Queue {
        std::vector<GameCoreData::t_invitem> notes;
        float next = 0;  // seconds
    };
    std::map<std::string, Queue, std::less<>> by_button_;
};
