// The game's content bundles: which there are, which are open, and which this device still lacks. Small ones
// ship with the game or come from the store at the start ("_short"); large ones are fetched when the player
// allows it and kept in the downloads folder ("_full"). Loading by path is in assets.h, the first bundles are
// opened by the boot.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/assets/bundle.h"

struct BundleAssetData {
    std::string_view bundle_name;   // the large one; empty: there is none
    std::string_view short_name;    // the small one
    std::string_view version = {};  // of the first game to want the large one
    bool contains_scene = false;    // levels
};

namespace BundleAssetManager {

// What belongs together has one number, which downloads and their reports use.
enum Slot {
    AB_Scene_3,
    AB_Match3,
    AB_Scene_4,
    AB_ItemBig,
    AB_Collection,
    AB_Characters,
    AB_Trailer2D,
    AB_Trailer3D,
    AB_Factions,
    AB_LevelUpImage,
    AB_General,
    AB_Sounds,
    AB_ItemExtra,
    AB_Prefabs,
    AB_MGUntie,
    AB_Blast,
    AB_HOStartImage,
    AB_HOPartsImage,
    AB_Scenes,
    AB_Scene_5,
    AB_Scene_6,
    AB_Content_minigames,
    AB_Scene_minigames,
    AB_Scene_7,
    AB_Scene_8,
    AB_Scene_9,
    AB_Scene_10,
    AB_Scene_11,
    AB_Scene_12,
    AB_Scene_13,
    AB_Scene_14,
    AB_Scene_15,
    AB_Music,
    AB_Scene_16,
    AB_Scene_17,
    AB_Scene_18,
    AB_Scene_19,
    AB_Scene_20,
    MAX_BUNDLES
};
const BundleAssetData& GetSlot(int id);

Bundle Named(std::string_view bundle_name);  // the open bundle of this name; empty when there is none
Bundle AB_GET(int id);                       // a slot's large one...
Bundle AB_GET_SHORT(int id);                 // ...and its small one
bool BundleIsLoaded(std::string_view bundle_name);

// Opens every large bundle that is on the device, once: a whole download, else what shipped.
void LoadCachedBundles();

// ---- What is still to be fetched
bool NeedsFullBundle(int id);          // this version of the game wants it, and it is not there
bool IsEverythingInStreamingAssets();  // despite its name: all wanted ones are open

// ---- Downloaded files, named by content: "<downloads>/itembig_full_<md5>". For a bundle that
// the list of this device's class lacks: its name alone, no file, 0.
std::string GetBundleShortName(std::string_view bundle_name);  // "itembig_full_<md5>"
Files::Path GetBundleFullFileName(std::string_view bundle_name);
int GetBundleFileSize(std::string_view bundle_name);
bool IsBundleCached(std::string_view bundle_name);  // there, with the length that the list says

}  // namespace BundleAssetManager

namespace GameCoreData {

Files::Path& StreamingAssets();  // where the bundles that ship lie: beside the program

// A bundle of this name, in the variant for this device's class if there is no common one.
Bundle AssetBundleLoadFromStreaming(std::string_view bundle_name);

struct t_bundle_file {
    std::string md5;
    int file_size = 0;  // bytes
};
// What the server has for this device's class, by name.
std::map<std::string, t_bundle_file, std::less<>> ReadBundleListXml();

}  // namespace GameCoreData
