// The marks of the map's places: a plate with the name, and on it a lock, or how the next search will be and
// how well the player knows the place.
#pragma once

#include "engine/scene/object.h"
#include "game/data/locations.h"

namespace LocationMarks {

enum class Lock { Shut, Soon, Ready };  // Ready: the player may open it now

// `state`: as in map_progress.LocationOpened. A faction's place asks for badges of merit instead of a level.
Lock LockOf(const GameCoreData::t_reshoitem& location, int state, int level, int badges, int badges_needed);

// Shows every place as it is, below the map's "TITLES". `level`: the player's, as the HUD shows it now.
void Update(Object titles, int level, bool with_names);

// A tap was taken.
void Nudge(Object titles, int location_id);

}  // namespace LocationMarks
