// The two sides of the town: day above, night below. The switch is a flash that runs over the map.
#pragma once

#include <vector>

#include "game/map/feature.h"

class MapNight : public MapFeature {
public:
    using MapFeature::MapFeature;

    void BtnDayNight(bool force);
    void SetNightMode(bool night);    // with the flash
    void SetNightModeLo(bool night);  // at once, without
    bool Day2NightIsInTransition() const;
    bool NightButtonIsVisible() const;
    bool NightButtonIsActive() const;
    void UpdateHUDNightBtn();

    std::vector<int> GetItemListExclusionDueToDayNight() const;  // what only the other side's quests need

    bool IsKingPatentPresent() const;  // the next won level brings a patent
    void KingPatentWasGiven();
};
