// The shop's content: the items on sale by group, with one entry for each price, and which of them are new or
// popular.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/data/items/items.h"

namespace GameCoreData {

struct t_xmlauctionitem {
    int ID = 0;
    bool is_popular = false;
    bool is_new = false;
    bool is_hot = false;
    int popular_cnt = 0;  // the count on sale in the popular group
    int sort_order = 0;   // within the popular group
};

struct t_price {
    int item_id = 0;  // gold or crystals
    int amount = 0;
};

// An entry of the shop: an item at its own price (price_id 0) or at one of its further prices.
struct t_xmlshopitem_inshop {
    const t_xmlshopitem* item = nullptr;
    int price_id = 0;

    t_xmlshopitem_shopoption Price() const;
    int GetCount() const { return Price().count; }
    int GetPriceGold() const { return Price().price_gold; }
    int GetPriceCrystals() const { return Price().price_crystals; }
    t_price Cost() const;  // what the player pays: crystals, or gold if there is no price in crystals
};

inline std::optional<std::vector<t_xmlauctionitem>> lstAuctionItem;
void LoadXmlAuctionItems();
bool ShopItemIsPopular(int id);
bool ShopItemIsNew(int id);
bool ShopItemIsHot(int id);
int ShopItemGetPopularCnt(int id);  // 1 if the auction table lacks the item
int ShopItemGetPopularSortOrder(int id);

// By ShopItemKind, sorted. Popular items are in their own group and, with a single price, in the popular
// group.
inline std::array<std::vector<t_xmlshopitem>, 8> lstShopItemGroup;
void ShopGroupsFill();  // fills the groups from the catalogue

int ShopItemGetListFilteredCnt(int group_id);
int ShopItemGetListFilteredCntWithSubCnt(int group_id);

// Entry number `id` of a group in which the filter's items come first. None if there are fewer.
std::optional<t_xmlshopitem_inshop> ShopItemGetListFilteredItem(int group_id, int filter_id, int id);

}  // namespace GameCoreData
