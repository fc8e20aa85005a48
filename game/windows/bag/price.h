// Buttons that show a price.
#pragma once

#include "game/data/ids/item_ids.h"
#include "game/data/tools/formatting.h"
#include "game/data/trade/shop.h"
#include "game/ui/rect_widgets.h"

inline void ShowPrice(Object button, const GameCoreData::t_price& price) {
    button.Child("icon/crystal").SetActive(price.item_id == GameCoreData::kCrystals);
    button.Child("icon/gold").SetActive(price.item_id == GameCoreData::kGold);
    RectLib::SetFlexibleButtonText(button, GameCoreData::GetAmoundWithThinSpace(price.amount));
}
