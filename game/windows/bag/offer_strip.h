// A few offers side by side, or one below the other on an upright screen. A finger or the arrows bring those
// that don't fit. Its object has the group "icons", whose first cell is copied for all that are missing, and
// the arrows "arrow_L" and "arrow_R".
#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "game/ui/row_scroll.h"

class ItemEnergyScroll : public Component {
public:
    int VisibleCount = 3;
    float LeftX = -750;  // of the first one that can be seen
    float dW = 750;      // from one to the next
    bool IsVertical = false;

    void Show(int count, const std::function<void(Object cell, int n)>& fill);
    Object Cell(int n) const;

    void BtnLeft() { scroll_.Go(-1); }
    void BtnRight() { scroll_.Go(1); }
    void Update() override;

private:
    int count_ = 0;
    RowScroll scroll_;
};
