// An item with a count: the unit of every price, reward, requirement and drop.
#pragma once

#include <vector>

namespace pugi {
class xml_node;
}

namespace GameCoreData {

struct t_invitem {
    int id = 0;
    int count = 0;

    friend bool operator==(const t_invitem&, const t_invitem&) = default;
};

// A reward or requirement on its way through a level, over the map or into a window.
struct t_ho_inv_item {
    int item_id = 0;
    int item_cnt = 0;
    int item_sub = 0;      // what a level's slot still waits for, as a negative count
    bool active = false;   // the slot is in use

    friend bool operator==(const t_ho_inv_item&, const t_ho_inv_item&) = default;
};

// A reward slot: one item, or several of which chance picks one.
struct t_invitem_rnd {
    std::vector<t_invitem> item;
};

// The children of this name, both attributes required.
std::vector<t_invitem> NeedItems(pugi::xml_node element, const char* child = "ItemReward",
                                 const char* id = "ID", const char* count = "count");

std::vector<t_ho_inv_item> GetHOItemListByItemList(const std::vector<t_invitem>& list);

}  // namespace GameCoreData
