// The player's progress: all that the hub and the map remember, in one file in the save folder.
#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>

namespace Progress {

// Call it after every change worth keeping. It only marks the progress as changed: the next frame copies the
// state once, and a worker thread writes the file.
void Save();

// Writes the current state and waits for the disk. For promises to others (the store, the cloud), and before
// the game sleeps or ends. False: the progress was not stored; the log says why.
bool SaveNow();
bool IsAllStored();  // every change marked by Save is on the disk

void StepSaving();     // every frame; retries a failed save once a second
void WaitForWorker();  // until it has stored what it is storing
bool IsNotStored();    // the last save failed: the disk may be full

// Reads the progress when the map is created; nothing can be saved before. False: there is none, and a new
// game begins.
//
// The loaded values are in the hub's variables and in `map_progress`. The map then builds its objects from
// them: trailers, hunts, breaches (new ones on a new day), the faction choice. It also pays the rewards that
// were flying and sends the delayed tutorial reports.
bool LoadAwake();

// For other_save.h alone, which keeps what was paid for: replaces the progress file. Nothing is saved until the
// map has been loaded again (ReloadMapScene). False: `file` is no progress or can't be stored; nothing has
// changed.
bool Replace(std::string_view file);
bool Parse(std::string_view file, pugi::xml_document& document);  // false: it is no progress
bool StoreAll();               // false: the file lacks something, and that can't be stored
std::string EmptyStart();      // the file of a new game
std::string GetRawSaveFile();  // the file as last written or read

}  // namespace Progress
