// Tables say in which half of the day something is there: 0 always, 1 by day, 2 at night.
#pragma once

#include "game/data/places/passes.h"

namespace GameCoreData {

inline bool IsThere(int daynight, bool night) { return daynight != (night ? 1 : 2); }
inline bool IsNow(int daynight) { return IsThere(daynight, NightMode); }

}  // namespace GameCoreData
