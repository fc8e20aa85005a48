// The items that drop while a board is played, and the strap that they fly to.
#pragma once

#include "engine/template/forms.h"
#include "game/map/levels/drops.h"
#include "game/match3/play/m3_feature.h"

class M3Finds : public M3Feature, public LevelDrops {
public:
    explicit M3Finds(M3Manager& m3);

    void Start(int goal_units);  // chooses at random what this level drops
    void Drop(int unit);         // the items of this unit of a goal, counted from 0
    void DropResource();         // what enough pieces of the level's resource earn
    void UpdateInventory() override;
    void Open();  // a window that tells all of them

private:
    Object SlotAt(int slot) const override;

    DropPlan plan_;
    const FormObject strap_;
};
