// The two sides of the town: day above, night below. The switch is a flash that runs over the map.
#pragma once

#include <vector>

#include "game/map/day_night_light.h"
#include "game/map/feature.h"

class MapNight : public MapFeature {
public:
    using MapFeature::MapFeature;

    MapDayNight light{map};

    void BtnDayNight(bool force);
    void SetNightMode(bool night);    // with the flash
    void SetNightModeLo(bool night);  // at once, without
    void OnDayNightTransitionFinished();
    bool Day2NightIsInTransition() const;
    bool NightModeGetFuture() const;  // the side that it will be after the flash, if one runs
    bool NightButtonIsVisible() const;
    bool NightButtonIsActive() const;
    void UpdateHUDNightBtn();

    std::vector<int> GetItemListExclusionDueToDayNight() const;  // what only the other side's quests need

    // ---- Patents come with a level now and then
    bool IsKingPatentPresent() const;  // the next won level brings a patent
    void KingPatentWasGiven();

private:
    void WakeCreatures();
    void GoOnWithAuction();
    void PointAtNextGoal();
};
