// Which variant of the game the player tests, if this version has variants.
#pragma once

#include "game/data/versions.h"

// Finds the player's group, or draws one for who has none, and tells the platform. Only players who began
// with this version take part; who left the test once stays out of it.
void InitAndReportABGroup(std::string_view code_version = GameVersion::CODE);
