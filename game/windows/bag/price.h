// Buttons that show a price, and the guard against double taps.
#pragma once

#include "engine/base/time.h"
#include "game/data/items/inventory.h"
#include "game/data/tools/formatting.h"
#include "game/data/trade/shop.h"
#include "game/ui/rect_widgets.h"

inline void ShowPrice(Object button, const GameCoreData::t_price& price) {
    button.Child("icon/crystal").SetActive(price.item_id == GameCoreData::kCrystals);
    button.Child("icon/gold").SetActive(price.item_id == GameCoreData::kGold);
    RectLib::SetFlexibleButtonText(button, GameCoreData::GetAmoundWithThinSpace(price.amount));
}

// Keeps the second tap of a double tap from buying what the player hasn't seen yet.
class BuyingTap {
public:
    void Begin() { last_ = Time::Real(); }  // when the window opens
    bool IsEarly() const { return Time::Real() - last_ <= kDoubleTap; }

    // Ignores all but the first of several quick taps.
    bool IsMeant() {
        const bool is_meant = !IsEarly();
        Begin();
        return is_meant;
    }

private:
    static constexpr double kDoubleTap = 0.4;  // seconds
    double last_ = 0;
};
