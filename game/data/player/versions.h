// Versions of the game, its tables and saved progress. Version texts such as "1.5.401" are compared as texts,
// ignoring case, not as numbers: saves and tables rely on that order.
#pragma once

#include <string>
#include <string_view>

struct GameVersion {
    static constexpr std::string_view CODE = "1.5.401";
};

struct BuildVersion {
    static constexpr int BuildNumber = 18;
    static constexpr std::string_view kApplicationID = "com.dravx.ulvo.android";  // in the store
#ifdef NDEBUG
    static constexpr bool kForDevelopers = false;
#else
    static constexpr bool kForDevelopers = true;
#endif
};

// The address of a content bundle: this prefix, the device's class ("low_"...) and the file name.
struct BuildBundleRoot {
    static inline std::string http_prefix =
        "https://bundles.mornvale.example/extra/com.dravx.ulvoe/android_bundles/";
};

// The address of tables newer than the release: this prefix, the game's version and a folder.
struct BuildUpdateSite {
    static inline std::string http_prefix = "https://updates.mornvale.example/extra/com.dravx.ulvoe/";
};

namespace GameCoreData {

inline constexpr std::string_view kFirstFullVersion = "1.1.100";  // assumed for saves without a version

std::string_view GetCodeVersion();

// Compares the running game with another version.
bool IfCodeVersionNewer(std::string_view version);
bool IfCodeVersionOlder(std::string_view version);
bool IfCodeVersionSameOrOlder(std::string_view version);
bool IfCodeVersionSameOrNewer(std::string_view version);

bool IfFirstVersionNewer(std::string_view first, std::string_view second);
bool IfFirstVersionOlder(std::string_view first, std::string_view second);
bool IfFirstVersionSameOrNewer(std::string_view first, std::string_view second);
bool IfFirstVersionSameOrOlder(std::string_view first, std::string_view second);

// The version of the balance tables in the current game data.
inline int BalanceVersion = 0;
void LoadXmlVersionData();
int BalanceVersionGet();

// The version of the game that wrote a progress file, from the file's bytes. Empty if they are no progress
// file.
std::string GetSaveFullVersion(std::string_view save_file_data);

}  // namespace GameCoreData
