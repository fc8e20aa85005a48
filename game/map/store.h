// What the player buys for money. The store tells of every order until it is consumed, over restarts as well:
// each is credited once, whenever the game may have been ended in between.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/item_lists.h"
#include "game/map/feature.h"

class MapStore : public MapFeature {
public:
    using MapFeature::MapFeature;

    void TryBuy(std::string_view product_code);  // the answer comes through DoBuySlot
    void TryBuyGold(int id);                     // slots of the bank
    void TryBuyCrystal(int id);

    // The store holds this order: credits it, saves that, and then lets the store forget it. What the game
    // doesn't know stays with the store.
    void DoBuySlot(const std::string& product_code, const std::string& order_id,
                   const std::string& qorn_player_id, const std::string& full_price, int cost);
    void StepRestoredPurchases();  // those that were told before the map was there

    // The store holds these and no others: what else was credited need not be remembered.
    void ForgetOrdersExcept(const std::set<std::string>& held);

    void LogResourceChange();  // reports what came and went since the last time

private:
    // On the map it flies to the player; who bought it in the middle of something has it at once.
    void Give(std::vector<GameCoreData::t_invitem> items, std::string_view source) const;
    bool CreditSlot(int id);
    bool CreditDeal(const std::string& product_code, int cost);
    static std::string PurchaseType(std::string_view product_code);
};
