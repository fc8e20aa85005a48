// What the map asks of the platform's side, which defines it.
#pragma once

#include <string>
#include <string_view>

namespace Glue {

bool ForceShowPopup(std::string_view popupName);       // the platform's own; false: it doesn't come

}  // namespace Glue

namespace zevro {

void report_sys(std::string_view url);                 // a link that is about to be opened

std::string GetDynamicString(std::string_view name, std::string_view default_value);  // set for this player from outside

// The store. What was paid for comes back through MapStore::DoBuySlot, and again at every start until it is consumed.
void RequestPurchase(std::string_view product_id);
void ConsumePurchase(std::string_view product_id);

void report_inapp_purchase(std::string_view product_id, std::string_view purchase_type, std::string_view purchase_id,
                           std::string_view player_id);
void report_item_buy_for_money(std::string_view item_name, int count, int cost);
void report_resource_change(std::string_view resource_id, int amount, int spent, int earned, int bought, int received);
void report_state(bool doubled);                   // whether gold and crystals count twice in the bank now

}  // namespace zevro
