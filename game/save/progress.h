// The player's progress: all that the hub and the map remember, in one file in the save folder.
#pragma once

#include <string>
#include <string_view>

namespace Progress {

// Call it after every change worth keeping: it only notes that a save is due. The next frame writes the state
// down, once for all that was noted, and a worker packs and stores it.
void Save();

// Stores the present state and waits for the disk: for who promises something to others (a store, the cloud),
// and before the game sleeps or ends. False: it is not stored, and the log says why.
bool SaveNow();
bool IsAllStored();  // the disk has whatever was noted until now

void StepSaving();   // every frame; what could not be stored is tried again once a second
bool IsNotStored();  // the last try failed: the disk may be full

// Reads it as the map wakes; before, nothing can be saved. False: there is none, a new game begins.
//
// What was saved lies in the hub and in `map_progress`. The map then builds its objects from that: trailers,
// hunts, breaches (those of an earlier day come anew), the faction choice; it pays the rewards that were
// flying and sends the tutorial reports that were held back.
bool LoadAwake();

// Puts another progress in place of this one: from the cloud, or EmptyStart() for who wants to start over.
// Nothing more is saved until the map has loaded again (ReloadMapScene). False: the file is none, or can't be
// stored; all stays as it was.
bool Replace(std::string_view file);
std::string EmptyStart();      // the bytes of a new game's file
std::string GetRawSaveFile();  // the file's bytes as last written or read

}  // namespace Progress
