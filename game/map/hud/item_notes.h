// Notes such as "+2" over the HUD's button where items have arrived. They appear one after the other, once no
// reward is flying.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/items/item_lists.h"

class MapHud;

class ItemNotes {
public:
    void Add(std::string_view button, int item_id, int count);  // "HUDBTN_COLLECTION"
    void Step(const MapHud& hud);

private:
    struct Queue {
        std::vector<GameCoreData::t_invitem> notes;
        float next = 0;  // seconds until the next note
    };
    std::map<std::string, Queue, std::less<>> by_button_;
};
