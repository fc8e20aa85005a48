// What the player buys for money. The store tells of every purchase that it holds until it is consumed; each order is
// credited once.
#pragma once

#include <string>
#include <string_view>

#include "game/map/feature.h"

class MapStore : public MapFeature {
public:
    using MapFeature::MapFeature;

    void TryBuy(std::string_view product_code);    // the answer comes through DoBuySlot
    void TryBuyGold(int id);                       // slots of the bank
    void TryBuyCrystal(int id);
};
