// Offers that the platform sends as JSON texts. CreateFromJSON gives none for a text of another kind, so that
// one text can be tried with each, and refuses what no offer may say: negative counts and prices, items that
// the game does not have, links that are no web address.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/item_lists.h"

namespace GameCoreData {

// The deal for a first purchase.
struct JsonOfferFMD {
    int discount = 0;  // per cent
    struct {
        int Coins = 0, Crystals = 0;
    } currencyCount;
    std::vector<t_invitem> ChestItems;

    static std::optional<JsonOfferFMD> CreateFromJSON(std::string_view text);
};

// Three chests on sale for a time.
struct JsonOfferChestDeal {
    int64_t FinishDate = 0;  // seconds since 1970, UTC
    std::vector<t_invitem> BronzeChestItems, SilverChestItems, GoldenChestItems;

    float GetRemainTime() const;  // seconds; negative when it is over
    static std::optional<JsonOfferChestDeal> CreateFromJSON(std::string_view text);
};

// Items for gold, for crystals, for nothing, for a look at a page, and for money.
struct JsonOfferCoinsDeal {
    std::vector<t_invitem> items;
    int price = 0;
    static std::optional<JsonOfferCoinsDeal> CreateFromJSON(std::string_view text);
};
struct JsonOfferCrystalDeal {
    std::vector<t_invitem> items;
    int price = 0;
    static std::optional<JsonOfferCrystalDeal> CreateFromJSON(std::string_view text);
};
struct JsonOfferGift {
    std::vector<t_invitem> items;
    static std::optional<JsonOfferGift> CreateFromJSON(std::string_view text);
};
struct JsonOfferGoToLink {
    std::vector<t_invitem> items;
    std::string link;
    static std::optional<JsonOfferGoToLink> CreateFromJSON(std::string_view text);
};
struct JsonOfferRealDeal {
    std::vector<t_invitem> items;
    std::string inapp_id;  // the store's product
    static std::optional<JsonOfferRealDeal> CreateFromJSON(std::string_view text);
};

// A sale in the bank.
struct JsonOfferGoToBank {
    int64_t finishTime = 0;  // seconds since 1970, UTC
    bool openBank = false;
    std::vector<std::string> saleInApps;  // the store's products
    static std::optional<JsonOfferGoToBank> CreateFromJSON(std::string_view text);
};

// How the marketing mini-game ended: "win", "fail" or "skip".
struct JsonOfferMMG {
    std::string mmgResult;
    static std::optional<JsonOfferMMG> CreateFromJSON(std::string_view text);
};

// The two deals that the platform offers now; read as the map wakes.
inline std::optional<JsonOfferFMD> JSON_FMD;
inline std::optional<JsonOfferChestDeal> JSON_CHESTDEAL;

}  // namespace GameCoreData
