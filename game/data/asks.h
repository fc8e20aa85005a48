// What the hub asks of the rest of the game. It only declares these operations: the map, the levels and the
// platform's glue define them, and in the hub's own tests one file that records the calls.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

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

// Reports to the platform's analytics: nothing comes back. Events with arguments: data/report_event.h.
namespace zevro {

void report_quest_receive(std::string_view quest_id);
void report_quest_complete(std::string_view quest_id);
void report_quest_cancel(std::string_view quest_id);
void report_mission_end(std::string_view mission_id, bool success, std::string_view outcome_id);
void report_game_quantum_end(std::string_view axis_id, uint32_t quantum, uint32_t grind, bool success,
                             uint32_t duration, std::string_view outcome_id, uint32_t progress,
                             uint32_t progress_max);
void report_inc_level(uint32_t level);
void report_item_receive_as_gift(std::string_view item_id, uint32_t count);
void report_item_earn(std::string_view item_id, uint32_t count);
void report_item_consume(std::string_view item_id, uint32_t count, std::string_view axis_id,
                         uint32_t quantum);
void report_item_consume_ext(std::string_view item_id, uint32_t count, std::string_view axis_id,
                             uint32_t quantum);
void report_input_type_event(std::string_view type_id);
void report_locale_change(std::string_view previous_id, std::string_view id);
void report_custom_event(std::string_view event);

}  // namespace zevro
