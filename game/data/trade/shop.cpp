#include "game/data/trade/shop.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

namespace {

const t_xmlauctionitem& AuctionRow(int id) {
    static const t_xmlauctionitem kNone{.popular_cnt = 1};
    if (!lstAuctionItem) LoadXmlAuctionItems();
    const t_xmlauctionitem* row = Lookup(*lstAuctionItem, &t_xmlauctionitem::ID, id);
    return row ? *row : kNone;
}

// The item's single entry in the popular group, with the count and price from the auction table.
t_xmlshopitem PopularCopy(const t_xmlshopitem& item) {
    t_xmlshopitem copy = item;
    copy.option.clear();
    copy.sort_order = static_cast<float>(ShopItemGetPopularSortOrder(item.ID));
    if (const auto* option =
            Lookup(item.option, &t_xmlshopitem_shopoption::count, ShopItemGetPopularCnt(item.ID))) {
        copy.count = option->count;
        copy.price_gold = option->price_gold;
        copy.price_crystals = option->price_crystals;
    }
    return copy;
}

// None for groups that the shop doesn't show.
const std::vector<t_xmlshopitem>* ShownGroup(int group_id) {
    GameItemGetList();
    const bool shown = group_id >= 0 && group_id <= static_cast<int>(ShopItemKind::POPULAR);
    return shown ? &lstShopItemGroup[group_id] : nullptr;
}

int Entries(const t_xmlshopitem& item) { return 1 + static_cast<int>(item.option.size()); }

}  // namespace

t_xmlshopitem_shopoption t_xmlshopitem_inshop::Price() const {
    if (price_id == 0) return {item->count, item->price_gold, item->price_crystals};
    const bool exists = price_id > 0 && price_id <= static_cast<int>(item->option.size());
    return exists ? item->option[price_id - 1] : t_xmlshopitem_shopoption{};
}

t_price t_xmlshopitem_inshop::Cost() const {
    const t_xmlshopitem_shopoption price = Price();
    return price.price_crystals > 0 ? t_price{kCrystals, price.price_crystals}
                                    : t_price{kGold, price.price_gold};
}

void LoadXmlAuctionItems() {
    lstAuctionItem.emplace();
    Table("BundleXMLShort/ItemData/itemdata_auction").Each("Item", [](Element row) {
        lstAuctionItem->push_back({XMLReadInt(row, "ID"), XMLReadInt(row, "is_popular") > 0,
                                   XMLReadInt(row, "is_new") > 0, XMLReadInt(row, "is_hot") > 0,
                                   XMLReadInt(row, "popular_cnt"),
                                   static_cast<int>(lstAuctionItem->size()) + 1});
    });
}

bool ShopItemIsPopular(int id) { return AuctionRow(id).is_popular; }
bool ShopItemIsNew(int id) { return AuctionRow(id).is_new; }
bool ShopItemIsHot(int id) { return AuctionRow(id).is_hot; }
int ShopItemGetPopularCnt(int id) { return AuctionRow(id).popular_cnt; }
int ShopItemGetPopularSortOrder(int id) { return AuctionRow(id).sort_order; }

void ShopGroupsFill() {
    lstShopItemGroup = {};
    auto& popular = lstShopItemGroup[static_cast<int>(ShopItemKind::POPULAR)];
    for (const auto& [id, item] : GameItemGetList()) {
        if (!item.in_shop) continue;
        lstShopItemGroup[static_cast<int>(item.kind)].push_back(item);
        if (ShopItemIsPopular(id)) popular.push_back(PopularCopy(item));
    }
    for (auto& group : lstShopItemGroup) std::ranges::stable_sort(group, {}, &t_xmlshopitem::sort_order);
}

int ShopItemGetListFilteredCnt(int group_id) {
    const auto* group = ShownGroup(group_id);
    return group ? static_cast<int>(group->size()) : 0;
}

int ShopItemGetListFilteredCntWithSubCnt(int group_id) {
    int entries = 0;
    if (const auto* group = ShownGroup(group_id)) {
        for (const t_xmlshopitem& item : *group) entries += Entries(item);
    }
    return entries;
}

std::optional<t_xmlshopitem_inshop> ShopItemGetListFilteredItem(int group_id, int filter_id, int id) {
    const auto* group = ShownGroup(group_id);
    if (!group || id < 0) return {};
    std::vector<const t_xmlshopitem*> order;
    for (const t_xmlshopitem& item : *group) order.push_back(&item);
    std::ranges::stable_partition(order, [&](const t_xmlshopitem* item) {
        return filter_id == 0 || static_cast<int>(item->filter_kind) == filter_id;
    });
    for (const t_xmlshopitem* item : order) {
        if (id < Entries(*item)) return t_xmlshopitem_inshop{item, id};
        id -= Entries(*item);
    }
    return {};
}

}  // namespace GameCoreData
