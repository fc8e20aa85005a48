// What turns up on the map: hunts (coins, ravens, thanks of neighbours), cracks in the ground, places that
// fall ill.
#pragma once

#include "game/data/map_progress.h"
#include "game/map/feature.h"

class MapHunts : public MapFeature {
public:
    using MapFeature::MapFeature;

    void HuntPreload();
    void HuntSpawnKind(int kind, bool check_existance);
    void HuntRespawn();  // every frame
    void HuntUpdateWidgets();
    void HuntBtnClick(int kind);    // a tap on one of them
    void HuntBtnClickLo(int kind);  // the same from a script: nothing stands in its way
    void HuntRewardGive(GameCoreData::t_hunt_kind_data& hunt);
    void OpenTieHuntWindow(int trailer_id);
    GameCoreData::t_hunt_kind_data* HuntKindDataGet(int kind);  // none: nullptr
    GameCoreData::t_hunt_kind_data* HuntGetByCharID(int char_id);
    bool HuntIsActiveOnMap(int kind);
    Object GetPlace(int kind) const;  // where the first of this kind stands, or may stand
};

class MapBreaches : public MapFeature {
public:
    using MapFeature::MapFeature;

    void BreachRespawn(bool first_time);
    void BreachRespawnDueToNewDay();
    void BreachUpdateWidgets();
    void BreachBtnClick(int place_id);
    void BreachClearAll();
};

class MapPoisons : public MapFeature {
public:
    using MapFeature::MapFeature;

    int GetCount() const;
    bool IsLocked(int location_id) const;
    int GetLockKind(int location_id) const;  // 0: it is well
    int GetLocIDbyPoisonID(int kind) const;  // 0: nobody has this illness
    int GetAnyLockedHO() const;
    void NewHOPassed();  // rewards were paid: illnesses come with time
    int LockCheat(int location_id, int kind);
    void UnLock(int location_id);
    void TrailerStart();  // a film hides them
    void UpdateWidgets();
};
