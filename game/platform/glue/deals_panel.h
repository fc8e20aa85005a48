// Shows the platform's deals in the places that the HUD keeps for their icons.
#pragma once

#include "game/platform/bindings/panels.h"

class ZevroStack;

class DealsPanel : public zevro::IDealsUIEventHandler {
public:
    explicit DealsPanel(ZevroStack& stack);

    void UpdateItemsPos();  // every frame: moves and fades them with the HUD
    zevro::NativeMoreGamesUI& Screen() { return ui_.Screen(); }

private:
    void OnItemAdded(uint32_t _itemIndex) override;
    void OnItemRemoved(uint32_t) override {}

    ZevroStack& stack_;
    zevro::NativeDealsUI ui_;
};
