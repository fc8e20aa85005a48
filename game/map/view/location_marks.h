// The marks of the map's locations: a plate with the name, and on it a lock, or the next search's mode and
// the player's mastery of the location.
#pragma once

#include "engine/scene/object.h"
#include "game/data/places/locations.h"

namespace LocationMarks {

enum class Lock { Shut, Soon, Ready };  // Ready: the player can unlock it now

// `state`: as in map_progress.LocationOpened. Locations of factions need badges of merit instead of a level.
Lock LockOf(const GameCoreData::t_reshoitem& location, int state, int level, int badges, int badges_needed);

// Updates all marks, which are below the map's "TITLES". `level`: the player's, as the HUD shows it.
void Update(Object titles, int level, bool with_names);

// Moves the mark a little, to answer a tap.
void Nudge(Object titles, int location_id);

}  // namespace LocationMarks
