// The platform's deals, next to the icons that the HUD keeps for them.
#pragma once

#include "game/platform/bindings/panels.h"

class ZevroStack;

class DealsPanel : public zevro::IDealsUIEventHandler {
public:
    explicit DealsPanel(ZevroStack& stack);

    void UpdateItemsPos();  // every frame: they follow the HUD, and fade with it
    zevro::NativeMoreGamesUI& Screen() { return ui_.Screen(); }

private:
    void OnItemAdded(uint32_t _itemIndex) override;
    void OnItemRemoved(uint32_t) override {}

    ZevroStack& stack_;
    zevro::NativeDealsUI ui_;
};
