// The content that ships with the game: its bundles and its texts.
#pragma once

#include <string>

#include "engine/assets/bundle.h"

namespace GameCoreData {

// Opens a bundle from a file, or, when that can't be read, the one that ships with the game: there may be a
// variant for weak devices ("low_scenes.zip").
Bundle AssetBundleLoadFromFile(const Files::Path& file, const std::string& bundle_name);
Bundle AssetBundleLoadFromStreaming(const std::string& bundle_name);

// Makes the game's texts known, once a run: all tables of terms in a bundle; unless told, in the open
// "xml_loc".
void LoadLocalisation(Bundle bundle = {});

}  // namespace GameCoreData
