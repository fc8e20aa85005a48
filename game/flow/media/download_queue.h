// Which of the missing large bundles come next, and where they come from. game/map/downloads.h fetches them.
#pragma once

#include <string>
#include <string_view>

namespace BundleAssetManager {

// ---- The queue holds slots (bundles.h), each once. Those that need no bundle never enter it.
void NeedUpdateBundlePushID(int id);
void NeedUpdateBundleRemoveID(int id);
void NeedUpdateBundleScheduleAll();
void NeedUpdateBundleScheduleOneID();  // the first one that is missing
int NeedUpdateBundleGetID();           // the next one; -1: nothing is waited for

int GetStillNeedDownloadMB();  // of all that is missing
std::string_view LoadingProcessBundleNameGet();

// "<server>/high_itembig_full_<md5>"
std::string GetFullNameHTTP(std::string_view bundle_name);

inline float download_progress = 0;  // 0 to 1: of the one that is coming

}  // namespace BundleAssetManager
