// What turns up on the map: hunts (coins, ravens, thanks of neighbours), cracks in the ground, places that
// fall ill.
#pragma once

#include "game/data/encounters.h"
#include "game/data/map_progress.h"
#include "game/map/feature.h"

class MapHunts : public MapFeature {
public:
    using MapFeature::MapFeature;
    static constexpr int kRavens = 1;  // the kind that a Raven Call brings

    void HuntPreload();
    void HuntSpawnKind(int kind, bool check_existance);
    void HuntRespawn();  // every frame
    void HuntUpdateWidgets();
    void HuntBtnClick(int kind);    // a tap on one of them
    void HuntBtnClickLo(int kind);  // the same from a script: nothing stands in its way
    // Also after its window was paid. `sure_of_key`: a neighbour's key is among it.
    void HuntRewardGive(int kind, bool sure_of_key);
    static int KindOfCreature(int trailer_id);
    void OpenTieHuntWindow(int trailer_id);
    GameCoreData::t_hunt_kind_data* HuntKindDataGet(int kind);  // none: nullptr
    GameCoreData::t_hunt_kind_data* HuntGetByCharID(int char_id);
    bool HuntIsActiveOnMap(int kind);
    Object GetPlace(int kind) const;  // where the first of this kind stands, or may stand

private:
    Object PlaceOf(const GameCoreData::t_reshuntitem& what, int place_id) const;
    void HuntPrefabCreate(const GameCoreData::t_hunt_kind_data& hunt);
    void GiveErrand(int kind);

    float respawns_in_ = 1;  // seconds until they are looked after again
};

class MapBreaches : public MapFeature {
public:
    using MapFeature::MapFeature;

    void Preload();
    void StepNewDay();  // every frame
    void BreachRespawn(bool first_time);
    void BreachRespawnDueToNewDay();
    void BreachUpdateWidgets();
    void BreachBtnClick(int place_id);
    void BreachClearAll();

private:
    Object PlaceOf(int place_id) const;
    static bool Find(int place_id);
    void BreachSpawn(int place_id);  // below 0: anywhere
    void BreachRewardGive(int place_id);
};

class MapPoisons : public MapFeature {
public:
    using MapFeature::MapFeature;

    void Preload();
    int GetCount() const;
    int GetMaxCount() const;
    bool IsLocked(int location_id) const;
    int GetLockKind(int location_id) const;  // 0: it is well
    int GetLocIDbyPoisonID(int kind) const;  // 0: nobody has this illness
    int GetAnyLockedHO() const;
    void NewHOPassed();  // rewards were paid: illnesses come with time
    int LockCheat(int location_id, int kind);
    void UnLock(int location_id);
    void TrailerStart();  // a film hides them
    void UpdateWidgets();
    void Step();  // every frame

private:
    void ShowSign(int location_id, int kind, bool shown) const;
    bool HasCureElsewhere(int location_id, int kind) const;
    int LockRandom();  // the place; 0: there is none
};
