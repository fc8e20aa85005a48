// Buttons that say what something costs, and sell it once a tap.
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

// A double tap buys one thing.
class BuyingTap {
public:
    // The window comes under a finger that may still tap what was there before.
    void Begin() { last_ = Time::Real(); }
    bool IsMeant() {
        constexpr double kDoubleTap = 0.4;  // seconds
        return Time::Real() - std::exchange(last_, Time::Real()) > kDoubleTap;
    }

private:
    double last_ = 0;
};
