// What the player has, above a window's goods, and the ways to more of it.
#pragma once

#include <cstdint>

#include "engine/scene/component.h"

class TopIndicators : public Component {
public:
    int mode = 0;             // 0 shows energy and crystals, any other gold and crystals
    bool IsVertical = false;  // stands in the upright form

    void Start() override { SetMode(mode); }
    void Update() override;
    void SetMode(int new_mode);

    void BtnGold();
    void BtnCrystals();
    void BtnEnergy();  // to what can be eaten at once, else to the shop

private:
    void UpdateWidgets() const;
    Object Bar() const { return object.Child("TopIndicator"); }

    uint32_t shown_ = 0;  // the inventory's revision
    int shown_energy_max_ = 0;
};
