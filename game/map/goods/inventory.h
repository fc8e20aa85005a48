// The player's items, with all that follows from a change: a new item may start an event, complete a
// collection or raise the level. Levels, windows and rewards add and buy here; GameCoreData::InvAdd only
// counts.
#pragma once

#include <string_view>

#include "game/data/trade/shop.h"
#include "game/map/feature.h"

class MapInventory : public MapFeature {
public:
    using MapFeature::MapFeature;

    void InvAdd(int item_id, int item_cnt);
    bool InvUse(int item_id, int count);  // true: the caller removes one

    // Buys from the shop. `subid`: 0 for a single piece, from 1 on the item's further offers. False: nothing
    // was bought or paid, because the item isn't for sale or the player can't afford it.
    bool BuyInvItem(int item_id, int cnt, int subid, bool use_only_crystals, std::string_view channel,
                    std::string_view source);
    int GetCrystalPrice(int item_id, int cnt, int subid = 0) const;  // what BuyInvItem would take
    bool BuyOffer(const GameCoreData::t_xmlshopitem_inshop& offer, std::string_view channel);

    double GetEnergyRestoreInTime() const;  // seconds until the energy is full

private:
    bool Buy(int item_id, int count, const GameCoreData::t_price& price, std::string_view channel,
             std::string_view source);
};
