// How far the player has come in each location, and in which mode its next play runs. A won play moves the
// location on and draws the mode of the next one. Also: where an item can be found right now.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "game/data/game_modes.h"

namespace GameCoreData {

struct t_resfallitem;

// By location id. Row 0 is for the day, row 1 for the night.
inline constexpr int kLocations = 256;
inline std::array<int, kLocations> HOPassCnt{};  // won plays
inline std::array<std::array<HOKindCode, kLocations>, 2> HOPassKind{};
inline std::array<std::array<HOScreenMode, kLocations>, 2> HOPassMode{};
inline std::array<HOAnomalyType, kLocations> HOPassAnomaly{};  // by day only
inline int HOUnderworldSilhuettedDelayCnt = 0;                 // silhouettes come late to the night
inline bool NightMode = false;
inline void SetNightMode(bool night) { NightMode = night; }
inline bool GetNightMode() { return NightMode; }

// The map's states of its locations, by id: 2 is open, less is not.
using LocationStates = std::span<const int>;

int HOPassGetRaw(int location_id);  // won plays
void HOPassSetRaw(int location_id, int plays);
int HOPassGet(int location_id);                           // the current pass, from 1
int HOSubPassGet(int location_id);                        // won plays in it
int HOSubPassMaxGet(int location_id);                     // won plays that complete it
void HOLevelSet(int location_id, int pass);               // for developers: some plays into the pass
void HOPassNext(int location_id, LocationStates states);  // a play was won

// The next play of a location.
HOKindCode HOPassGetType(bool is_night, int location_id);
void HOPassSetType(bool is_night, int location_id, HOKindCode kind);
HOScreenMode HOPassGetScreenMode(bool is_night, int location_id);
HOGameMode HOPassGetScreenMode(HOKindCode kind, HOScreenMode screen);  // the game mode of the pair
void HOPassSetScreenMode(bool is_night, int location_id, HOScreenMode mode);
HOAnomalyType HOPassGetAnomalyType(int location_id);
void HOPassSetAnomalyType(int location_id, HOAnomalyType anomaly);
void HOAnomalyRemove(int location_id);
void HOForceSetGameMode(bool is_night, int location_id, HOGameMode mode);
std::vector<HOGameMode> HOGetModeList(bool is_night, int location_id);  // what it may offer
void HOSelectNextMode(bool is_night, int location_id, HOAnomalyType anomaly);
bool HOIfNewAnomalyCanBeAdd(LocationStates states, bool by_hand);

// The regime of a play is what its icon shows: the icon's id less 800 is the regime code. 0 is match-3 (and
// "any" in tables), 1 to 8 are the game modes, 10 to 13 the anomalies.
int LocGetRegimeIconID(bool is_night, int location_id);
bool HOGameModeIsOnScene(int location_id, int regime_code, bool is_night);
bool HOGameModeIsOnMap(int regime_code, LocationStates states);

// The player may shuffle the mode of a location: once a day for free, then for crystals.
inline int HOKindChangeFreeLastDay = 0;
inline int HOKindChangeForPrice = 0;
bool HOKindChangeForFreePossible();
void HOKindChangeFree();
void HOKindChangeForCrystal();
int HOKindChangeGetPrice();

// Won plays while a task is active, by (location, task); location 0 counts them all.
inline std::map<std::pair<int, int>, int> HOPassCounterQuestDict;
void HOPassCounterQuestInc(int location_id);
int HOPassCounterQuestGet(int location_id, int task_id);
bool HOPassCounterQuestIsAvailable(int location_id, int task_id, int plays, bool once);

// Calls `visit` for everything that drops an item in the current passes, by day or at night.
void EachDrop(int item_id, const std::function<void(int location_id, const t_resfallitem& drop)>& visit);

// Where an item can drop now: a location, 0 for nowhere, -1 for "only in the other half of the day". With a
// seed (a task's id) the answer stays the same from call to call, without one it is drawn.
int GetLocIDForItem(int item_id, LocationStates states, bool opened_only, int seed);
int GetGameModeForItem(int item_id);  // the lowest regime code in which it drops

std::string GetLocLogName(int location_id);  // for analytics

}  // namespace GameCoreData
