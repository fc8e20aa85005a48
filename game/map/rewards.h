// Pays the player. A reward bursts out of a place on the map, bounces, and flies to the counter that it
// belongs to; there it becomes the player's. Until then it is kept in the progress, and comes again at the
// next start if the game ends before.
#pragma once

#include <string_view>
#include <vector>

#include "game/data/item_lists.h"
#include "game/map/feature.h"
#include "game/map/item_notes.h"
#include "game/map/thrown.h"

class MapRewards : public MapFeature {
public:
    using MapFeature::MapFeature;

    // Hands rewards to the player. `hoID` is the place that they come from, 0 is none; below 0 the camera
    // keeps its zoom, too. With `goCenter` they come out of that object instead. Saves.
    void HODone(int hoID, const std::vector<GameCoreData::t_ho_inv_item>& lstSuccessItems,
                std::string_view channel, std::string_view source, std::string_view mode = "gameplay",
                Object goCenter = {}, bool log_item_earn = true);

    // One reward, from a point of the map.
    void FlyingItemAdd(Vec2 center, int item_id, int item_cnt, bool log_item_earn);

    bool MapFlyingItemIfPresent() const;  // something is in the air, or landed a moment ago
    void BtnMapSpawnItem();               // the player is in a hurry: all of them fly at once
    void UpdateFlyingItems();             // every frame
    void StepLoadStart();                 // what was in the air when the game was left

private:
    struct Flight {
        int item_id = 0, item_cnt = 0;
        Object icon, goal;
        Thrown body;
        Vec2 start;  // on the HUD
        float delay = 0, thrown = 0, flown = 0, sound = 0;
        enum class Stage { Thrown, Flying, Landed, Open } stage = Stage::Thrown;
    };

    Object Hud() const;
    Object GoalOf(int item_id) const;
    void Burst(Vec2 place) const;
    void Throw(Flight& flight, float seconds) const;
    void Land(Flight& flight);
    void OpenChest(Flight& flight);
    void Advance(Flight& flight);

    std::vector<Flight> flights_;
    ItemNotes notes_;           // of what has landed
    double landing_until_ = 0;  // until then the last one counts
};
