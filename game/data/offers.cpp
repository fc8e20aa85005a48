#include "game/data/offers.h"

#include <chrono>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/device/outside.h"
#include "game/data/items.h"

namespace GameCoreData {

namespace {

using Json = nlohmann::json;

struct Refused {
    const char* key;
};

// Absent keys leave the value as it is.
template <class T>
void Read(const Json& from, const char* key, T& value) {
    const auto found = from.find(key);
    if (found == from.end()) return;
    if constexpr (std::is_same_v<T, std::string>) {
        if (!found->is_string()) throw Refused{key};
    } else if constexpr (std::is_same_v<T, bool>) {
        if (!found->is_boolean()) throw Refused{key};
    } else {
        if (!found->is_number_integer() || *found < 0 || *found > std::numeric_limits<T>::max())
            throw Refused{key};
    }
    found->get_to(value);
}

// The objects of a list.
template <class ReadOne>
void ReadList(const Json& from, const char* key, ReadOne read) {
    const auto found = from.find(key);
    if (found == from.end()) return;
    if (!found->is_array()) throw Refused{key};
    for (const Json& each : *found) {
        if (!each.is_object()) throw Refused{key};
        read(each);
    }
}

void Read(const Json& from, const char* key, std::vector<t_invitem>& items) {
    ReadList(from, key, [&](const Json& each) {
        t_invitem item;
        Read(each, "item_id", item.id);
        Read(each, "count", item.count);
        if (!ShopItemFetch(item.id)) throw Refused{key};
        items.push_back(item);
    });
}

// A calendar date and time in UTC; 0 when there is no such date.
int64_t ReadDate(const Json& from, const char* key) {
    const auto found = from.find(key);
    if (found == from.end()) return 0;
    if (!found->is_object()) throw Refused{key};
    int16_t year = 0;
    uint8_t month = 0, day = 0;
    int hour = 0, minute = 0, second = 0;
    Read(*found, "year", year);
    Read(*found, "month", month);
    Read(*found, "day", day);
    Read(*found, "hour", hour);
    Read(*found, "min", minute);
    Read(*found, "sec", second);
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month),
                                           std::chrono::day(day)};
    if (!date.ok() || hour > 23 || minute > 59 || second > 59) return 0;
    return std::chrono::sys_days(date).time_since_epoch().count() * int64_t{86400} + hour * 3600 +
           minute * 60 + second;
}

// `kind` is the type that the text must have; any when it is empty.
template <class Offer, class ReadAll>
std::optional<Offer> Create(std::string_view text, std::string_view kind, ReadAll read) {
    const Json json = Json::parse(text, nullptr, false);
    if (!json.is_object()) return {};
    try {
        std::string type;
        Read(json, "type", type);
        if (!kind.empty() && type != kind) return {};
        Offer offer;
        read(json, offer);
        return offer;
    } catch (const Refused& refused) {
        Log::Warning("an offer is refused for its ", std::string_view(refused.key), ": ", text);
        return {};
    }
}

}  // namespace

std::optional<JsonOfferFMD> JsonOfferFMD::CreateFromJSON(std::string_view text) {
    return Create<JsonOfferFMD>(text, "", [](const Json& json, JsonOfferFMD& offer) {
        Read(json, "discount", offer.discount);
        const Json money = json.value("currencyCount", Json::object());
        if (!money.is_object()) throw Refused{"currencyCount"};
        Read(money, "Coins", offer.currencyCount.Coins);
        Read(money, "Crystals", offer.currencyCount.Crystals);
        Read(json, "ChestItems", offer.ChestItems);
    });
}

std::optional<JsonOfferChestDeal> JsonOfferChestDeal::CreateFromJSON(std::string_view text) {
    return Create<JsonOfferChestDeal>(text, "", [](const Json& json, JsonOfferChestDeal& offer) {
        offer.FinishDate = ReadDate(json, "FinishDate");
        Read(json, "BronzeChestItems", offer.BronzeChestItems);
        Read(json, "SilverChestItems", offer.SilverChestItems);
        Read(json, "GoldenChestItems", offer.GoldenChestItems);
    });
}

float JsonOfferChestDeal::GetRemainTime() const { return static_cast<float>(FinishDate - Time::WallUtc()); }

std::optional<JsonOfferCoinsDeal> JsonOfferCoinsDeal::CreateFromJSON(std::string_view text) {
    return Create<JsonOfferCoinsDeal>(text, "coins_deal", [](const Json& json, JsonOfferCoinsDeal& offer) {
        Read(json, "items", offer.items);
        Read(json, "price", offer.price);
    });
}

std::optional<JsonOfferCrystalDeal> JsonOfferCrystalDeal::CreateFromJSON(std::string_view text) {
    return Create<JsonOfferCrystalDeal>(text, "crystal_deal",
                                        [](const Json& json, JsonOfferCrystalDeal& offer) {
                                            Read(json, "items", offer.items);
                                            Read(json, "price", offer.price);
                                        });
}

std::optional<JsonOfferGift> JsonOfferGift::CreateFromJSON(std::string_view text) {
    return Create<JsonOfferGift>(
        text, "gift", [](const Json& json, JsonOfferGift& offer) { Read(json, "items", offer.items); });
}

std::optional<JsonOfferGoToLink> JsonOfferGoToLink::CreateFromJSON(std::string_view text) {
    return Create<JsonOfferGoToLink>(text, "go_to_link", [](const Json& json, JsonOfferGoToLink& offer) {
        Read(json, "items", offer.items);
        Read(json, "link", offer.link);
        if (!IsWebAddress(offer.link)) throw Refused{"link"};
    });
}

std::optional<JsonOfferRealDeal> JsonOfferRealDeal::CreateFromJSON(std::string_view text) {
    return Create<JsonOfferRealDeal>(text, "real_deal", [](const Json& json, JsonOfferRealDeal& offer) {
        Read(json, "items", offer.items);
        Read(json, "inapp_id", offer.inapp_id);
    });
}

std::optional<JsonOfferGoToBank> JsonOfferGoToBank::CreateFromJSON(std::string_view text) {
    return Create<JsonOfferGoToBank>(text, "go_to_bank", [](const Json& json, JsonOfferGoToBank& offer) {
        Read(json, "finishTime", offer.finishTime);
        Read(json, "openBank", offer.openBank);
        ReadList(json, "saleInApps",
                 [&](const Json& slot) { Read(slot, "id", offer.saleInApps.emplace_back()); });
    });
}

std::optional<JsonOfferMMG> JsonOfferMMG::CreateFromJSON(std::string_view text) {
    return Create<JsonOfferMMG>(
        text, "", [](const Json& json, JsonOfferMMG& offer) { Read(json, "mmgResult", offer.mmgResult); });
}

}  // namespace GameCoreData
