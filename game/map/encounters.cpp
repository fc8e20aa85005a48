#include "game/map/encounters.h"

void MapHunts::HuntPreload() {}
void MapHunts::HuntSpawnKind(int, bool) {}
void MapHunts::HuntRespawn() {}
void MapHunts::HuntUpdateWidgets() {}
void MapHunts::HuntBtnClick(int) {}
void MapHunts::HuntBtnClickLo(int) {}
void MapHunts::HuntRewardGive(GameCoreData::t_hunt_kind_data&) {}
void MapHunts::OpenTieHuntWindow(int) {}
GameCoreData::t_hunt_kind_data* MapHunts::HuntKindDataGet(int) { return {}; }
GameCoreData::t_hunt_kind_data* MapHunts::HuntGetByCharID(int) { return {}; }
bool MapHunts::HuntIsActiveOnMap(int) { return {}; }
Object MapHunts::GetPlace(int) const { return {}; }
void MapBreaches::BreachRespawn(bool) {}
void MapBreaches::BreachRespawnDueToNewDay() {}
void MapBreaches::BreachUpdateWidgets() {}
void MapBreaches::BreachBtnClick(int) {}
void MapBreaches::BreachClearAll() {}
int MapPoisons::GetCount() const { return {}; }
bool MapPoisons::IsLocked(int) const { return {}; }
int MapPoisons::GetLockKind(int) const { return {}; }
int MapPoisons::GetLocIDbyPoisonID(int) const { return {}; }
int MapPoisons::GetAnyLockedHO() const { return {}; }
void MapPoisons::NewHOPassed() {}
int MapPoisons::LockCheat(int, int) { return {}; }
void MapPoisons::UnLock(int) {}
void MapPoisons::TrailerStart() {}
void MapPoisons::UpdateWidgets() {}
