// Downloading further content: what the player allowed, and how far it is.
#pragma once

namespace GameCoreData {

inline bool bAllowAutoUpdates = false;
inline bool bAllowAutoUpdatesLater = false;  // wants to be asked again
inline bool bDownloadUpdateAllowed = false;  // may run now
inline bool bAutoUpdatesRewardGiven = false;
inline int DownloadUpdateCurrentCount = 0;      // bundles fetched so far...
inline int DownloadUpdateTotalCount = 0;        // ...of so many
inline int game_allow_update_size_in_mb = 322;  // still to fetch

// Seconds spent on it, in a file of its own beside the progress.
inline float bundle_download_time = 0;
void SaveBundleDownloadStatus();
void LoadBundleDownloadStatus();

}  // namespace GameCoreData
