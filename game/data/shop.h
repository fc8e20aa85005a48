// What the shop shows: the items on sale by group, one entry a price, and which of them are new or popular.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/data/items.h"

namespace GameCoreData {

struct t_xmlauctionitem {
    int ID = 0;
    bool is_popular = false;
    bool is_new = false;
    bool is_hot = false;
    int popular_cnt = 0;  // the count that the popular group offers
    int sort_order = 0;   // there
};

struct t_price {
    int item_id = 0;  // gold or crystals
    int amount = 0;
};

// One entry: an item at its own price (0) or at one of its further ones.
struct t_xmlshopitem_inshop {
    const t_xmlshopitem* item = nullptr;
    int price_id = 0;

    t_xmlshopitem_shopoption Price() const;
    int GetCount() const { return Price().count; }
    int GetPriceGold() const { return Price().price_gold; }
    int GetPriceCrystals() const { return Price().price_crystals; }
    t_price Cost() const;  // what is shown and taken: the crystals, or the gold where there are none
};

inline std::optional<std::vector<t_xmlauctionitem>> lstAuctionItem;
void LoadXmlAuctionItems();
bool ShopItemIsPopular(int id);
bool ShopItemIsNew(int id);
bool ShopItemIsHot(int id);
int ShopItemGetPopularCnt(int id);  // 1 for an item that the auction lacks
int ShopItemGetPopularSortOrder(int id);

// By ShopItemKind, each sorted. Popular items stand in their own group and, at one price, in the popular one.
inline std::array<std::vector<t_xmlshopitem>, 8> lstShopItemGroup;
void ShopGroupsFill();  // from the catalogue

int ShopItemGetListFilteredCnt(int group_id);
int ShopItemGetListFilteredCntWithSubCnt(int group_id);

// The id-th entry of a group when items of the filter's kind come first. None beyond the last.
std::optional<t_xmlshopitem_inshop> ShopItemGetListFilteredItem(int group_id, int filter_id, int id);

}  // namespace GameCoreData
