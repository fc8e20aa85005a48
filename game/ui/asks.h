// What widgets ask of the rooms above theirs, which define it.
#pragma once

#include <functional>

#include "game/data/item_lists.h"

namespace Launcher {

// Opens the window that tells about an item. It may have a button to search for it, list what else a reward
// may turn out to be, speak for a faction, or show the item as not owned.
void PrefabWndDirectory(int item_id, bool btn_search = false, std::function<void()> callback = {},
                        const GameCoreData::t_invitem_rnd& rnd = {}, int faction_id = 0,
                        bool is_gray = false);

}  // namespace Launcher
