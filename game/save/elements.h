// The elements of the progress file: first those of the hub, then those of the map.
#pragma once

#include "game/data/saved_fields.h"

namespace GameCoreData {

extern const SavedFields kHubElements, kMapElements;

}  // namespace GameCoreData
