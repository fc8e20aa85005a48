// The tables and the progress that the game runs on, when they are replaced: by an A/B test, by an update
// that came after the release, by progress from another device.
#pragma once

#include <string_view>

#include "engine/assets/bundle.h"

namespace GameCoreData {

// One of the bundles of the start, unless it is open already. Of the tables ("xml_short") a replacement
// counts first.
Bundle OpenStartUpBundle(std::string_view bundle_name);

// Takes the replacement, if there is one, into the running game. The tables are read again when next asked
// for; rows that somebody still holds stay as they were.
void ReloadABXmlShort();

void ReloadMapScene();        // the map begins anew, with the progress on disk
std::string GetPlayerName();  // as the social hub calls them, else as saved

}  // namespace GameCoreData
