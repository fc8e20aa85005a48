// The player's things, as the map sees them: what comes may start an event, fill a collection or raise the
// level, and some of them are used on the map. Levels, windows and rewards add and buy here; the hub's own
// GameCoreData::InvAdd only counts.
#pragma once

#include <string_view>

#include "game/data/shop.h"
#include "game/map/feature.h"

class MapInventory : public MapFeature {
public:
    using MapFeature::MapFeature;

    void InvAdd(int item_id, int item_cnt);
    bool InvUse(int item_id, int count);  // true: it was used, and the caller removes one

    // Buys from the shop. `subid` 0 is a single piece, from 1 on the item's offers of several. False: nothing
    // was taken, as it can't be bought or the player can't pay.
    bool BuyInvItem(int item_id, int cnt, int subid, bool use_only_crystals, std::string_view channel,
                    std::string_view source);
    int GetCrystalPrice(int item_id, int cnt, int subid = 0) const;  // what the same call would take
    bool BuyOffer(const GameCoreData::t_xmlshopitem_inshop& offer, std::string_view channel);

    double GetEnergyRestoreInTime() const;  // seconds until the energy is full

private:
    bool Buy(int item_id, int count, const GameCoreData::t_price& price, std::string_view channel,
             std::string_view source);
};
