// The bank, where real money buys gold and crystals: its slots, their products in the store, and sales.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/items/item_lists.h"

namespace GameCoreData {

struct t_xmlbankslot {
    int ID = 0;  // 0 starter pack, 1 to 6 gold, 11 to 16 crystals
    int coins = 0;
    int crystals = 0;
    int coins_plus = 0;  // bonus on top of the normal amount
    int crystals_plus = 0;
    int percent_off = 0;
    int chest_item_id = 0;  // the item whose title and picture are shown for the chest
    std::vector<t_invitem> chest;
};

// A purchase that the store reported before the map was loaded, to be credited later.
struct t_buyslotonload {
    std::string product_id;
    std::string order_id;
    std::string player_id;
    std::string full_price;
    int cost = 0;
};

inline std::optional<std::vector<t_xmlbankslot>> lstBankSlot;
void LoadXmlBankData();
const std::vector<t_xmlbankslot>& BankDataGetList();
const t_xmlbankslot* BankSlotGet(int id);

// What a slot brings now: the windows show it, and the store pays it. The King's Patent doubles gold and
// crystals, the chest deal adds a chest to the largest packs.
struct t_bank_money {
    int gold = 0, crystals = 0;  // not doubled yet
    int percent_off = 0;
};
t_bank_money BankSlotMoney(int id);
t_bank_money BankSlotMoneyNow(int id);  // doubled if the Patent is running
bool BankMoneyIsDoubled();
bool BankChestsAreAdded();
int BankChestOfSlot(int id);                      // the chest that the chest deal adds to it; 0: none
std::vector<t_invitem> BankSlotContents(int id);  // all of it; empty for an unknown slot

// Empty for a slot without a product; -1 for a product without a slot.
std::string_view BankGetProductCodeBySlotID(int slot_id);
std::string_view BankGetProductTierBySlotID(int slot_id);
int BankGetSlotIDbyProductCode(std::string_view product_code);

// When the sale of a product ends, in Unix seconds. 0: it was never on sale.
inline std::map<std::string, int64_t, std::less<>> dicBankDeal;
void BankSlotDealAdd(const std::string& id, int64_t finishTime);
int64_t BankSlotDealGet(std::string_view id);

// Contains each order once, even if the store reports it again.
inline std::vector<t_buyslotonload> BuySlotOnLoadList;
void BuySlotOnLoadAdd(std::string product_id, std::string order_id, std::string player_id,
                      std::string full_price, int cost);
inline bool OnceMonetizationHappened = false;

}  // namespace GameCoreData
