// Items that drop during a search: they jump out of the things that are found and fly into the strip above
// the room. If the search is won, the player gets them.
#pragma once

#include <utility>
#include <vector>

#include "game/data/item_lists.h"
#include "game/data/locations.h"
#include "game/flow/media/sounds.h"
#include "game/hidden_object/ho_feature.h"
#include "game/map/thrown.h"

class HOFinds : public HOFeature {
public:
    explicit HOFinds(HOManager& ho);

    void Clear();
    void SpawnRandomRecalc();                          // draws what this search drops
    void Prescribe(int find, int item_id, int count);  // instead: find counts from 1
    void SpawnRandomStaff(int find, Object go);        // the find-th drops, from there
    void UpdateFlight();                               // every frame
    bool IsAnythingInTheAir() const { return !flights_.empty(); }
    const std::vector<GameCoreData::t_ho_inv_item>& Found() const { return found_; }  // with what still flies

    void UpdateInventory();  // lays the strip out
    void Scroll(float steps);
    void Open(int slot);

private:
    struct Flight {
        int item_id = 0, item_cnt = 0;
        Object icon, field;  // where it comes from
        Vec2 start;
        Thrown body;
        float age = 0, speed = 0;
        int slot = -1;
        bool landed = false;
    };
    int SlotFor(int item_id, int item_cnt);
    float GetItemProbability(int item_id, float p) const;
    bool IsLucky(const GameCoreData::t_resfallitem& item) const;
    bool Drops(const GameCoreData::t_resfallitem& item) const;  // in this play
    void Drop(int item_id, int count);                          // from any find
    void Advance(Flight& flight);
    void Show(Flight& flight) const;

    std::vector<std::vector<std::pair<int, int>>> drops_;  // item and count, by find
    std::vector<Flight> flights_;
    std::vector<GameCoreData::t_ho_inv_item> found_;
    float offset_ = 0;  // of the strip, in slots
    AudioListSource audio_fall_, audio_fly_;
};
