// What the hub asks of the rest of the game. It only declares these operations: the map, the levels and the
// platform's glue define them, and in the hub's own tests one file that records the calls. The reports to the
// platform, included here, are recorded there too.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/platform/bindings/reports.h"

namespace GameCoreData {

// The text of an asset such as "BundleXMLShort/Tasks/tasks_data". None when no bundle has it.
std::optional<std::string> LoadTextObject(std::string_view path);

// The location whose level is loaded or loading, 0 when none is.
int HOLevelID();
int M3LevelID();

// Content downloads: how much of them is done (1: none is pending), and how many bundles are still needed.
float LoadingProcessGet();
int NeedUpdateBundleGetCount();

}  // namespace GameCoreData

// The platform's glue, for the player's social hub. Before it has started, nothing happens and nothing is
// known.
namespace Glue {

bool IsPresent();
std::string LocaleID();  // "en-US"
void SetWishList(const std::vector<int>& item_ids);
void UpdateHelpRequestItemCount(int item_id);
void QORN_SetGiftItemLocked(std::string_view name, bool locked);
void QORN_SetConsumableGiftItemCount(std::string_view name, int count);
void QORN_SetResourceItemCount(std::string_view name, int count);
int QORN_GetFriendCount();
std::string QORN_GetIngameDataPayload();
void QORN_SetIngameDataPayload(std::string_view payload);

}  // namespace Glue
