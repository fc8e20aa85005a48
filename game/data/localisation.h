// Makes the game's texts known, once a run.
#pragma once

#include "engine/assets/bundle.h"

namespace GameCoreData {

// All tables of terms in a bundle; unless told, in the open bundle "xml_loc".
void LoadLocalisation(Bundle bundle = {});

}  // namespace GameCoreData
