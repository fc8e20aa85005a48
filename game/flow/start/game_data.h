// Replaces the game's tables and progress while the program runs: by those of an A/B test, of an update after
// the release, or of another device.
#pragma once

#include <string_view>

#include "engine/assets/bundle.h"

namespace GameCoreData {

// Opens a bundle of the start unless it is open. For the tables ("xml_short") a newer replacement is
// preferred.
Bundle OpenStartUpBundle(std::string_view bundle_name);

// Loads the replaced tables into the running game, if there are any. Most tables are then read again when
// they are next needed; pointers to old rows stay valid.
void ReloadABXmlShort();

void ReloadMapScene();        // restarts the map with the progress on the disk
std::string GetPlayerName();  // the player's name in the social hub, else the saved one

}  // namespace GameCoreData
