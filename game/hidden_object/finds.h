// Items that drop during a search: they jump out of found things and fly into the strip above the room. The
// player gets them if the search is won.
#pragma once

#include <utility>
#include <vector>

#include "game/data/item_lists.h"
#include "game/data/locations.h"
#include "game/flow/media/sounds.h"
#include "game/hidden_object/ho_feature.h"
#include "game/map/encounters/thrown.h"

class HOFinds : public HOFeature {
public:
    explicit HOFinds(HOManager& ho);

    void Clear();
    void SpawnRandomRecalc();                          // chooses at random which items this search drops
    void Prescribe(int find, int item_id, int count);  // adds a fixed drop to the given find, counted from 1
    void SpawnRandomStaff(int find, Object go);        // drops this find's items; find counts from 0
    void UpdateFlight();                               // called every frame
    bool IsAnythingInTheAir() const { return !flights_.empty(); }
    const std::vector<GameCoreData::t_ho_inv_item>& Found() const { return found_; }  // including flying ones

    void UpdateInventory();  // updates the icons of the strip
    void Scroll(float steps);
    void Open(int slot);

private:
    struct Flight {
        int item_id = 0, item_cnt = 0;
        Object icon, field;  // the room's object that `start` is relative to
        Vec2 start;
        Thrown body;
        float age = 0, speed = 0;
        int slot = -1;
        bool landed = false;
    };
    int SlotFor(int item_id, int item_cnt);
    float GetItemProbability(int item_id, float p) const;
    bool IsLucky(const GameCoreData::t_resfallitem& item) const;
    bool Drops(const GameCoreData::t_resfallitem& item) const;  // whether this search drops it
    void Drop(int item_id, int count);                          // assigns it to a random find
    void Advance(Flight& flight);
    void Show(Flight& flight) const;

    std::vector<std::vector<std::pair<int, int>>> drops_;  // item ids and counts, by find
    std::vector<Flight> flights_;
    std::vector<GameCoreData::t_ho_inv_item> found_;
    float offset_ = 0;  // how far the strip is scrolled, in slots
    AudioListSource audio_fall_, audio_fly_;
};
