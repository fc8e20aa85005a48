// What the player buys for money. The store tells of every order until it is consumed, over restarts as well: each is
// credited once, whenever the game may have been ended in between.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/item_lists.h"
#include "game/data/map_progress.h"
#include "game/map/feature.h"

class MapStore : public MapFeature {
public:
    using MapFeature::MapFeature;

    void TryBuy(std::string_view product_code);    // the answer comes through DoBuySlot
    void TryBuyGold(int id);                       // slots of the bank
    void TryBuyCrystal(int id);

    // The store holds this order: credits it, saves that, and then lets the store forget it. What the game doesn't know
    // stays with the store.
    void DoBuySlot(std::string_view product_code, std::string_view order_id, std::string_view qorn_player_id,
                   std::string_view full_price, int cost);
    void StepRestoredPurchases();                  // those that were told before the map was there

    // All orders that the store holds now: what was credited and is no longer among them need not be remembered.
    void OrdersListed(const std::vector<std::string>& order_ids);

    void LogResourceChange();                      // reports what came and went since the last time

private:
    bool CreditSlot(int id);
    static bool CreditDeal(const std::string& product_code, int cost);
    static std::string PurchaseType(std::string_view product_code);
};
