// The elements of the progress file: first those of GameCoreData, then those of the map.
#pragma once

#include "game/data/player/saved_fields.h"

namespace GameCoreData {

extern const SavedFields kHubElements, kMapElements;

// Task ids. A step's id is its quest's id with one more digit, so it can need the whole range of int.
inline constexpr Range kTaskID{-std::numeric_limits<int>::max(), std::numeric_limits<int>::max()};

}  // namespace GameCoreData
