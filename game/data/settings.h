// The player's sound switches and the switches of developers.
#pragma once

#include <string>

namespace GameCoreData {

inline bool bMusicEnabled = true;
inline bool bSoundsEnabled = true;

// For developers.
inline bool ShowFPS = false;
inline bool bCheatBtnEnabled = false;    // shows their buttons
inline bool bCheatDravoAccount = false;  // takes updates from their own folder
inline bool bCheatDynEnabled = true;     // uses game data delivered after the release
inline bool bCheatABEnabled = false;     // keeps the A/B test running
inline bool bCheatIconsEnabled = true;
inline bool bCheatUnlockCollections = false;

// Where the end of the A/B test is told: this, the game's version and a file. Empty: nowhere.
inline std::string ab_stop_prefix;

// What belongs to the device, not to the progress: bCheatIconsEnabled and LastReportIncLevel.
void SaveDeviceStatus();
void LoadDeviceStatus();

// At the start. Only builds for developers give the device of this name the developers' account.
inline constexpr const char* kDeveloperDevice = "ZK_DEVQ";
void LoadDynamicUpdateStatus();

}  // namespace GameCoreData
