#include "game/data/items/item_lists.h"

#include "game/data/tools/table.h"

namespace GameCoreData {

std::vector<t_invitem> NeedItems(pugi::xml_node row, const char* child, const char* id) {
    std::vector<t_invitem> items;
    for (const Element item : row.children(child)) {
        items.push_back({NeedInt(item, id), NeedInt(item, "count")});
    }
    return items;
}

std::vector<t_ho_inv_item> GetHOItemListByItemList(const std::vector<t_invitem>& list) {
    std::vector<t_ho_inv_item> items;
    for (const t_invitem& item : list) items.push_back({item.id, item.count});
    return items;
}

}  // namespace GameCoreData
