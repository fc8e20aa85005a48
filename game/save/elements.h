// The elements of the progress file: first those of the hub, then those of the map.
#pragma once

#include "game/data/saved_fields.h"

namespace GameCoreData {

extern const SavedFields kHubElements, kMapElements;

// Ids of tasks. The parts of a task have its id and one digit more, so they need all that an int can hold.
inline constexpr Range kTaskID{-std::numeric_limits<int>::max(), std::numeric_limits<int>::max()};

}  // namespace GameCoreData
