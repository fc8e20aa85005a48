// Buttons that show a price, and the guard against buying twice with a double tap.
#pragma once

#include "engine/base/time.h"
#include "game/data/formatting.h"
#include "game/data/inventory.h"
#include "game/data/shop.h"
#include "game/ui/rect_widgets.h"

inline void ShowPrice(Object button, const GameCoreData::t_price& price) {
    button.Child("icon/crystal").SetActive(price.item_id == GameCoreData::kCrystals);
    button.Child("icon/gold").SetActive(price.item_id == GameCoreData::kGold);
    RectLib::SetFlexibleButtonText(button, GameCoreData::GetAmoundWithThinSpace(price.amount));
}

// Lets a double tap buy only once.
class BuyingTap {
public:
    // Called when the window opens: ignores a tap that was meant for the screen before it.
    void Begin() { last_ = Time::Real(); }
    bool IsMeant() {
        constexpr double kDoubleTap = 0.4;  // seconds
        return Time::Real() - std::exchange(last_, Time::Real()) > kDoubleTap;
    }

private:
    double last_ = 0;
};
