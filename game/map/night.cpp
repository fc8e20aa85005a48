#include "game/map/night.h"

void MapNight::BtnDayNight(bool) {}
void MapNight::SetNightMode(bool) {}
void MapNight::SetNightModeLo(bool) {}
bool MapNight::Day2NightIsInTransition() const { return {}; }
bool MapNight::NightButtonIsVisible() const { return {}; }
bool MapNight::NightButtonIsActive() const { return {}; }
void MapNight::UpdateHUDNightBtn() {}
std::vector<int> MapNight::GetItemListExclusionDueToDayNight() const { return {}; }
bool MapNight::IsKingPatentPresent() const { return {}; }
void MapNight::KingPatentWasGiven() {}
