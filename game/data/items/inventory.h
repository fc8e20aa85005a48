// The player's items. Every gain and loss of an item, a currency or experience goes through InvAdd and
// InvRemove, which know where each count is stored.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "game/data/ids/item_ids.h"
#include "game/data/items/item_lists.h"

namespace GameCoreData {

inline int Energy = 0;
inline int Gold = 0;
inline int Crystal = 0;
inline std::vector<t_invitem> lstInvItem;  // all other items, in order of first gain; one entry for each id

// Grows with every change. The HUD compares it each frame to notice changes.
inline uint32_t InvRevision = 0;

void InvAdd(int id, int count);
void InvRemove(int id, int count, bool disable_log = false);
int InvSet(int item_id, int item_cnt);  // returns the change of the count
int InvGetCount(int id);
bool InvCheck(int id, int count);  // the player has at least `count`
const t_invitem* InvGet(int id);
int GetInvItemCount(int item_id);  // only looks in lstInvItem
void InvClear();

// Items of the same group can replace one another. Returns those that the player has.
std::vector<int> InvCGroupGetItems(int cgroup_id);

void GiveInitItemsAtStart();             // for a new game
inline bool bJustResetSaveFile = false;  // the progress was reset, so a new game begins
inline bool InitItemsDue = false;        // saved: the new player has not received the first items yet
void GiveInitItemsDue();                 // gives them once their table can be read

int GetEnergyMax();
int GetEnergyMax(int exp_level);

// The inventory's tabs: group k has the items of ShopItemKind k. A filter puts its items first.
inline std::array<int, 6> lstInvGrpCnt{};  // items gained since the player last opened the tab
int InvGrpGetCount(int grp_id);
const t_invitem* InvGrpGet(int grp_id, int filter_id, int id);
int InvGrpCntGet(int grp_id);
void InvGrpCntClear(int grp_id);

// The items that the player asks friends for, at most five.
inline std::vector<int> lstWishInvItem;
bool WishInvItemAdd(int item_id);
void WishInvItemRemove(int item_id);
void WishInvItemRemoveIndex(int index);
int WishInvItemCount();
int WishInvItemGet(int id);
bool WishIsInList(int item_id);

// Collections and friends use a profession's id (70 to 75), the inventory uses its item (1701, 1711...).
int ProfessionItem(int item_id);  // returns any other id unchanged

// Bought items by a unique id, so that none is credited twice when progress from another device is merged.
inline std::map<std::string, std::pair<int, int>, std::less<>> lstValuableItem;  // item id and count
void AddValuableItem(int item_id, int item_cnt);
bool AddValuableItemLo(const std::string& GUID, int item_id, int item_cnt);  // false: already in the list

inline bool DBNeedProfileUpdate = false;  // the profile on the platform is outdated

// Report all counts to the social hub. Single changes are reported automatically.
void QORN_UpdateGiftItemCount();
void QORN_UpdateResourceItemCount();

}  // namespace GameCoreData
