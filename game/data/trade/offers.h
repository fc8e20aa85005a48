// Offers that the platform sends as JSON. CreateFromJSON returns none for another kind of offer, so a caller
// can try one kind after the other. It also refuses invalid content: negative counts and prices, unknown
// items, links that are no web address. FMD, ChestDeal and MMG accept any kind.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/items/item_lists.h"

namespace GameCoreData {

template <class Offer>
struct JsonOffer {
    static std::optional<Offer> CreateFromJSON(std::string_view text);
    std::string GetJSON() const;
};

// Reads only the kind of an offer.
struct JsonOfferType : JsonOffer<JsonOfferType> {
    std::string type;
};

// The deal for a first purchase.
struct JsonOfferFMD : JsonOffer<JsonOfferFMD> {
    std::string type;
    int discount = 0;  // per cent
    struct {
        int Coins = 0, Crystals = 0;
    } currencyCount;
    std::vector<t_invitem> ChestItems;
};

// Three chests on sale for a limited time.
struct JO_Date {
    int year = 0, month = 0, day = 0, hour = 0, min = 0, sec = 0;  // UTC
};
struct JsonOfferChestDeal : JsonOffer<JsonOfferChestDeal> {
    std::string type;
    JO_Date FinishDate;
    std::vector<t_invitem> BronzeChestItems, SilverChestItems, GoldenChestItems;

    float GetRemainTime() const;  // seconds; negative when the sale is over or the date is invalid
};

// Items for gold, for crystals, as a gift, for visiting a web page, and for money.
struct JsonOfferCoinsDeal : JsonOffer<JsonOfferCoinsDeal> {
    std::string type;
    std::vector<t_invitem> items;
    int price = 0;
};
struct JsonOfferCrystalDeal : JsonOffer<JsonOfferCrystalDeal> {
    std::string type;
    std::vector<t_invitem> items;
    int price = 0;
};
struct JsonOfferGift : JsonOffer<JsonOfferGift> {
    std::string type;
    std::vector<t_invitem> items;
};
struct JsonOfferGoToLink : JsonOffer<JsonOfferGoToLink> {
    std::string type;
    std::vector<t_invitem> items;
    std::string link;
};
struct JsonOfferRealDeal : JsonOffer<JsonOfferRealDeal> {
    std::string type;
    std::vector<t_invitem> items;
    std::string inapp_id;  // the product's id in the store
};

// A sale in the bank.
struct JsonOfferGoToBank : JsonOffer<JsonOfferGoToBank> {
    std::string type;
    int64_t finishTime = 0;  // seconds since 1970, UTC
    bool openBank = false;
    std::vector<std::string> saleInApps;  // product ids in the store
};

// How the marketing mini-game ended: "win", "fail" or "skip".
struct JsonOfferMMG : JsonOffer<JsonOfferMMG> {
    std::string mmgResult;
};

// The platform's two current deals, read when the map is created.
inline std::optional<JsonOfferFMD> JSON_FMD;
inline std::optional<JsonOfferChestDeal> JSON_CHESTDEAL;
inline const std::optional<JsonOfferFMD>& GET_JSON_FMD() { return JSON_FMD; }

}  // namespace GameCoreData
