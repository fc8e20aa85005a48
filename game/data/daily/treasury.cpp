#include "game/data/daily/treasury.h"

#include "engine/base/lookup.h"
#include "game/data/ids/hunt_ids.h"
#include "game/data/ids/item_ids.h"
#include "game/data/items/inventory.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

void LoadXmlTreasury() {
    lstTreasuryData.emplace();
    Table("BundleXMLShort/Treasury/treasury_data").Each("Chest", [](Element row) {
        t_restreasurychest chest = {NeedInt(row, "price"), XMLReadInt(row, "ItemLogID"), {}};
        for (const Element part : row.children("Set")) {
            chest.Set.push_back({GetHOItemListByItemList(NeedItems(part))});
        }
        auto& chests = (*lstTreasuryData)[XMLReadInt(row.parent(), "ID")].Chest;
        if (!chests.try_emplace(NeedInt(row, "number"), std::move(chest)).second) throw BadRow{row, "number"};
    });
}

const t_restreasurydata* TreasuryGet(int item_id) {
    if (!lstTreasuryData) LoadXmlTreasury();
    return Lookup(*lstTreasuryData, item_id);
}

int TreasuryKeyHeld() {
    const auto opens = [](int key) {
        const t_restreasurydata* chests = TreasuryGet(key);
        return chests && chests->Chest.contains(1) && chests->Chest.contains(2) && chests->Chest.contains(3);
    };
    for (int key = ItemID::kFirstChestKey; key <= ItemID::kLastChestKey; ++key) {
        if (InvGetCount(key) > 0 && opens(key)) return key;
    }
    return 0;
}

int TreasuryKeyHunt(int key) { return HuntID::kBurdock + key - ItemID::kFirstChestKey; }

}  // namespace GameCoreData
