// Numbered flags for events of the story, and the number of wins in each location. Temporary flags are lost
// when the program ends, those of the day also when a new day begins (MapStartup::BeginDay).
#pragma once

#include <cstdint>
#include <map>
#include <set>

#include "engine/base/lookup.h"

namespace GameCoreData {

inline std::set<int> TriggerData;
inline void TriggerSet(int id) { TriggerData.insert(id); }
inline void TriggerClear(int id) { TriggerData.erase(id); }
inline bool TriggerGet(int id) { return TriggerData.contains(id); }

inline std::set<int> TriggerTempData;
inline void TriggerTempSet(int id) { TriggerTempData.insert(id); }
inline void TriggerTempClear(int id) { TriggerTempData.erase(id); }
inline bool TriggerTempGet(int id) { return TriggerTempData.contains(id); }

inline std::set<int> TriggerDayData;
inline void TriggerDaySet(int id) { TriggerDayData.insert(id); }
inline bool TriggerDayGet(int id) { return TriggerDayData.contains(id); }

// Won plays by location; all match-3 levels count as location 4.
inline std::map<int, uint32_t> GameQuantumSuccessCounter;
inline void GameQuantumSuccessCounterInc(int loc_id) { ++GameQuantumSuccessCounter[loc_id]; }
inline void GameQuantumSuccessCounterSet(int loc_id, uint32_t value) {
    GameQuantumSuccessCounter[loc_id] = value;
}
inline void GameQuantumSuccessCounterClearAll() { GameQuantumSuccessCounter.clear(); }
inline uint32_t GameQuantumSuccessCounterGet(int loc_id) {
    const uint32_t* wins = Lookup(GameQuantumSuccessCounter, loc_id);
    return wins ? *wins : 0;
}

}  // namespace GameCoreData
