// Chooses what is searched, and clears the room: of all things that stand at one spot the player sees one.
#pragma once

#include "game/hidden_object/search.h"

namespace Selection {

// `search` says how many, of what kind and how hard; its things, targets and count are filled. Names in
// `wanted` are taken in their order, whatever chance would say: two for a pair.
void Choose(Search& search, Object room, const std::vector<std::string>& wanted);

// How much of a search may be known from earlier ones, and how many things a place remembers.
float GetMasteringMemoryPercent(int place, int pass);
int GetMasteringMemorySize(int pass);

// This search's things first, then the earlier ones, as many as there is room for.
std::vector<int> Remember(std::vector<int> current, const std::vector<int>& earlier, int size);

}  // namespace Selection
