#include "game/data/rewards.h"

#include <span>

#include "game/data/bank.h"
#include "game/data/inventory.h"
#include "game/data/item_facts.h"
#include "game/data/item_ids.h"
#include "game/data/items.h"
#include "game/data/location_rules.h"
#include "game/data/locations.h"
#include "game/data/offers.h"
#include "game/data/time_bonus.h"

namespace GameCoreData {

namespace {

// The share that each bonus adds. They are added up in this order.
struct Share {
    int item_id;
    float share;
};
constexpr Share kExperienceShares[] = {
    {906, 0.12f},  {7900, 0.4f},  {7912, 0.4f}, {7004, 0.75f}, {7006, 0.75f}, {7007, 0.75f}, {4001, 1},
    {4003, 2},     {7902, 0.4f},  {7911, 0.4f}, {7908, 0.4f},  {7204, 0.75f}, {7206, 0.75f}, {7207, 0.75f},
    {7404, 0.75f}, {7405, 0.75f}, {7903, 0.4f}, {7905, 0.4f},  {7906, 0.4f},  {7909, 0.4f},
};
constexpr Share kGoldShares[] = {
    {906, 0.12f}, {4300, 2},    {4302, 4},    {7900, 1},    {7912, 1},    {7104, 1.5f}, {7105, 1.5f},
    {7106, 1.5f}, {7304, 1.5f}, {7305, 1.5f}, {7306, 1.5f}, {7504, 1.5f}, {7505, 1.5f}, {7506, 1.5f},
    {7901, 1},    {7903, 1},    {7904, 1},    {7906, 1},    {7907, 1},    {7909, 1},    {7910, 1},
};
constexpr int kMoreProfCharges[] = {7304, 7305, 7306};
constexpr int kMoreSceneryCharges[] = {7104, 7105, 7106};

int BonusShare(std::span<const Share> shares, int count) {
    float sum = 0;
    for (const Share& bonus : shares) sum += EventIsActive(bonus.item_id) ? bonus.share : 0;
    return static_cast<int>(0.5f + sum * static_cast<float>(count));
}

int MoreCharges(std::span<const int> bonuses, int count) {
    int more = 0;
    for (const int bonus : bonuses) more += EventIsActive(bonus) ? 2 * count : 0;
    return more;
}

int AnomalyBonus(HOAnomalyType anomaly, int item_id) {
    return GetXmlAnomalyEffect(kAnomalyNames[static_cast<int>(anomaly)], item_id);
}

}  // namespace

std::vector<t_invitem> GetChestInvList(int item_id) {
    if (JSON_CHESTDEAL) {
        if (item_id == ItemID::kBronzeChest) return JSON_CHESTDEAL->BronzeChestItems;
        if (item_id == ItemID::kSilverChest) return JSON_CHESTDEAL->SilverChestItems;
        if (item_id == ItemID::kGoldenChest) return JSON_CHESTDEAL->GoldenChestItems;
    }
    if (item_id == ItemID::kStarterChest) {
        if (JSON_FMD) return JSON_FMD->ChestItems;
        const t_xmlbankslot* starter_pack = BankSlotGet(0);
        return starter_pack ? starter_pack->chest : std::vector<t_invitem>();
    }
    const t_xmlshopitem* chest = ShopItemFetch(item_id);
    return chest ? chest->subitem_list : std::vector<t_invitem>();
}

int InvGetBonusAddon(int item_id, int init_count, HOAnomalyType anomaly) {
    if (item_id == kExperience || item_id == kGold) {
        const int running = item_id == kGold ? BonusShare(kGoldShares, init_count)
                                             : BonusShare(kExperienceShares, init_count);
        return AddCounts(AnomalyBonus(anomaly, item_id), running);
    }
    if (CheckIfItemIsProfCharge(item_id)) return MoreCharges(kMoreProfCharges, init_count);
    if (CheckIfItemIsSceneryCharge(item_id)) return MoreCharges(kMoreSceneryCharges, init_count);
    return 0;
}

bool InvItemIfRandom(int find_item_id, LocationStates LocationOpened) {
    bool found = false, random = true;
    EachDrop(find_item_id, [&](int location_id, const t_resfallitem& drop) {
        if (LocationOpened[location_id] == 0) return;
        found = true;
        // Drops that come after several plays don't count here.
        if (drop.local_pass_counter > 1 || drop.global_pass_counter > 1) return;
        random = !drop.IsCounterBased() && drop.probability > 0 && drop.probability < 1;
    });
    return found && random;
}

}  // namespace GameCoreData
