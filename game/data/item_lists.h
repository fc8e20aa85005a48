// An item with a count: the unit of every price, reward, requirement and drop.
#pragma once

#include <limits>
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
    int item_sub = 0;     // what a level's slot still waits for, as a negative count
    bool active = false;  // the slot is in use

    friend bool operator==(const t_ho_inv_item&, const t_ho_inv_item&) = default;
};

// A reward slot: one item, or several of which chance picks one.
struct t_invitem_rnd {
    std::vector<t_invitem> item;
};

// The children of this name; their id and their "count" are required.
std::vector<t_invitem> NeedItems(pugi::xml_node row, const char* child = "ItemReward", const char* id = "ID");

// The sum of two counts. One that the type can't hold stays at the limit: gains never turn into debts.
template <class Count>
Count AddCounts(Count a, Count b) {
    Count sum;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return b > 0 ? std::numeric_limits<Count>::max() : std::numeric_limits<Count>::min();
}

std::vector<t_ho_inv_item> GetHOItemListByItemList(const std::vector<t_invitem>& list);

}  // namespace GameCoreData
