// The player's progress: all that the hub and the map remember, in one file in the save folder.
#pragma once

#include <string>

namespace Progress {

// Writes the whole of it, at any moment. False: it is not stored, and the log says why. Whoever tells others
// that something is the player's (a store, the cloud) waits for true.
bool Save();
void SaveAgainIfFailed();  // every frame; a full disk is tried once a second

// Reads it as the map wakes; before, nothing can be saved. False: there is none, a new game begins.
//
// What was saved lies in the hub and in `map_progress`. The map then builds its objects from that: trailers,
// hunts, breaches (those of an earlier day come anew), the faction choice; it pays the rewards that were
// flying and sends the tutorial reports that were held back.
bool LoadAwake();

std::string EmptyStart();             // the bytes of a new game's file, for who wants to start over
const std::string& GetRawSaveFile();  // the file's bytes as last written or read

}  // namespace Progress
