#include "game/data/items/items.h"

#include "engine/base/log.h"
#include "engine/base/lookup.h"
#include "game/data/ids/item_ids.h"
#include "game/data/tools/table.h"
#include "game/data/trade/shop.h"

namespace GameCoreData {

namespace {

// A malformed kind becomes the default, unlike other numbers in tables.
template <class Kind>
Kind ReadKind(Element row, const char* name, Kind default_kind) {
    return static_cast<Kind>(Text::Int(row.attribute(name).value()).value_or(static_cast<int>(default_kind)));
}

t_xmlshopitem ReadItem(Element row) {
    t_xmlshopitem item;
    item.ID = XMLReadInt(row, "ID");
    item.sort_order = XMLReadFloat(row, "sort_order");
    item.title = NeedText(row, "title");
    item.desc = NeedText(row, "desc");
    item.desc_long = XMLReadString(row, "desc_long");
    item.desc_change_quest = XMLReadInt(row, "desc_change_quest");
    item.kind = ReadKind(row, "kind", ShopItemKind::BONUS);
    item.filter_kind = ReadKind(row, "filter_kind", FilterItemKind::AMULET);
    item.can_be_used = XMLReadInt(row, "can_be_used") != 0;
    item.in_shop = Text::Int(row.attribute("in_shop").value()).value_or(1) != 0;
    const bool has_group = item.kind >= ShopItemKind::OTHER && item.kind <= ShopItemKind::COLLECTION;
    if (item.in_shop && !has_group) throw BadRow{row, "kind"};
    item.price_gold = XMLReadInt(row, "price_gold");
    item.price_crystals = XMLReadInt(row, "price_crystals");
    item.req_level = XMLReadInt(row, "req_level");
    item.req_after_open_location = XMLReadInt(row, "after_open_location");
    item.req_faclevel = XMLReadInt(row, "req_faclevel");
    item.req_facid = XMLReadInt(row, "req_facid");
    item.blast_mustbe_played = XMLReadInt(row, "blast_mustbe_played") != 0;
    item.cgroup = XMLReadIntDef(row, "cgroup", -1);
    for (const Element option : row.children("ShopOption")) {
        item.option.push_back({XMLReadInt(option, "count"), XMLReadInt(option, "price_gold"),
                               XMLReadInt(option, "price_crystals")});
    }
    for (const Element part : row.children("SubItem")) {
        item.subitem_list.push_back({XMLReadInt(part, "id"), XMLReadInt(part, "count")});
    }
    item.SubItemCount = XMLReadInt(row.child("SubItemTotal"), "count");
    return item;
}

}  // namespace

void LoadXmlGameItems() {
    lstGameItem.emplace();
    Table("BundleXMLShort/ItemData/itemdata_items").Each("Item", [](Element row) {
        t_xmlshopitem item = ReadItem(row);
        const int id = item.ID;
        if (!lstGameItem->emplace(id, std::move(item)).second) Log::Error("item ", id, " is defined twice");
    });
    ShopGroupsFill();
}

const std::map<int, t_xmlshopitem>& GameItemGetList() {
    if (!lstGameItem) LoadXmlGameItems();
    return *lstGameItem;
}

const t_xmlshopitem* ShopItemFetch(int id) { return Lookup(GameItemGetList(), id); }

std::string_view ShopItemGetTitle(int id) {
    const t_xmlshopitem* item = ShopItemFetch(id);
    return item ? item->title : std::string_view();
}

int ShopItemGetCGroup(int item_id) {
    const t_xmlshopitem* item = ShopItemFetch(item_id);
    return item ? item->cgroup : 0;
}

bool InvItemIsResource(int item_id) {
    return item_id == kEnergy || item_id == kGold || item_id == kCrystals || item_id == ItemID::kCandles ||
           IsFactionKey(item_id);
}

bool IsFactionKey(int item_id) { return item_id >= 5101 && item_id <= 5106; }

int GetGoldCrystalConversionRate() { return 500; }

}  // namespace GameCoreData
