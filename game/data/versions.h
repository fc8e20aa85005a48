// Versions of the game, of its tables and of saved progress. Version texts such as "1.5.401" are compared as
// texts without regard to case, not as numbers: saves and tables rely on that order.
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

// Where content bundles are downloaded from: this, the device's class ("low_"...) and the bundle's file.
struct BuildBundleRoot {
    static inline std::string http_prefix =
        "https://bundles.mornvale.example/extra/com.dravx.ulvoe/android_bundles/";
};

// Where tables newer than the release are published: this, the game's version and a folder.
struct BuildUpdateSite {
    static inline std::string http_prefix = "https://updates.mornvale.example/extra/com.dravx.ulvoe/";
};

namespace GameCoreData {

inline constexpr std::string_view kFirstFullVersion = "1.1.100";  // of saves that do not name theirs

std::string_view GetCodeVersion();

// The running code against another version: is the code newer than `version`...
bool IfCodeVersionNewer(std::string_view version);
bool IfCodeVersionOlder(std::string_view version);
bool IfCodeVersionSameOrOlder(std::string_view version);
bool IfCodeVersionSameOrNewer(std::string_view version);

bool IfFirstVersionNewer(std::string_view first, std::string_view second);
bool IfFirstVersionOlder(std::string_view first, std::string_view second);
bool IfFirstVersionSameOrNewer(std::string_view first, std::string_view second);
bool IfFirstVersionSameOrOlder(std::string_view first, std::string_view second);

// The version of the balance tables, as the game data in use right now has it.
inline int BalanceVersion = 0;
void LoadXmlVersionData();
int BalanceVersionGet();

// The version of the game that wrote a progress file, from the file's bytes. Empty when they are no such
// file.
std::string GetSaveFullVersion(std::string_view save_file_data);

}  // namespace GameCoreData
