// Reports of gained and spent items for the analytics service: statistics by item, single reports, and two
// tables that translate item ids into external names.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace GameCoreData {

struct t_log_inv_change_item {
    int add = 0, remove = 0;  // all gains and losses
    int buy = 0, gift = 0;    // the parts of `add` that were bought or received as gifts
};
inline std::map<int, t_log_inv_change_item> dicLogInv;  // by item id, since the last report

void LogInvAdd(int id, int count);
void LogInvRemove(int id, int count);
void LogInvBuy(int id, int count);
void LogInvGift(int id, int count);
void LogInvClear();

void LogItemConsume(int id, int count);
void LogItemEarn(int item_id, int item_cnt);
void LogNoEnoughResource(std::string_view wnd_name, bool is_gold);

inline int LastReportIncLevel = 0;
void ReportIncLevel(int exp_level);  // each level is reported once

// The current mode ("map", "bank", ...). For "map", the running level is found automatically.
inline std::string log_mode_tick;
void LogModeStats(std::string_view mode_name);

// Names for the analytics service. Items without a name are not reported.
struct t_log_item_data {
    std::string name, group, category;
    std::string log_mode;  // the mode under which a purchase is reported
};
inline std::optional<std::map<int, t_log_item_data>> dicLogItemData;
void LoadXmlLogItemName();
std::string LogItemNameGet(int item_id);          // empty when it has none
int LogItemIDbyName(std::string_view item_name);  // 0 when nothing has the name
std::string LogItemCategoryGet(int item_id);
std::string LogItemGroupGet(int item_id);
std::string LogItemLogModeGet(int item_id);

// Names for the player's social hub.
inline std::optional<std::map<int, std::string>> dicQORNLogID2Name;
inline std::optional<std::map<std::string, int, std::less<>>> dicQORNLogName2ID;
void LoadXmlQORNLogItemName();
std::string QORNLogItemNameByIDGet(int item_id);         // empty when it has none
int QORNLogItemIDbyNameGet(std::string_view item_name);  // 0 when nothing has the name

}  // namespace GameCoreData
