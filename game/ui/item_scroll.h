// The row of rewards that windows embed. A few stand in its middle; of many some can be seen, and arrows and
// swipes move the row. A tap on one tells more about it. Its object has the group "icons" of cells and the
// arrows "arrow_L" and "arrow_R".
#pragma once

#include <vector>

#include "game/data/item_lists.h"
#include "game/ui/row_scroll.h"
#include "game/ui/swipe.h"

class ItemScroll : public Component, public SwipedLeftRight {
public:
    int VisibleCount = 5;
    float LeftX = -400;       // of the first one that can be seen
    float dW = 200;           // from one to the next
    bool NoCounters = false;  // don't tell how many of each

    void SetIcons(std::vector<GameCoreData::t_ho_inv_item> list);
    // For each place what chance may put there instead.
    void SetRndList(std::vector<GameCoreData::t_invitem_rnd> list) { others_ = std::move(list); }

    void BtnLeft() { scroll_.Go(-1); }
    void BtnRight() { scroll_.Go(1); }
    void OnSwipeLeft(float dt) override { scroll_.Swipe(dt); }
    void OnSwipeRight(float dt) override { scroll_.Swipe(-dt); }
    void BtnDirectory(int pos);
    void Update() override;

private:
    void UpdateWidgets();

    std::vector<GameCoreData::t_ho_inv_item> items_;
    std::vector<GameCoreData::t_invitem_rnd> others_;
    RowScroll scroll_{100};
};
