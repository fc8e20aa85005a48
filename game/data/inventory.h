// What the player holds. Every gain and loss of an item, a currency or experience goes through InvAdd and
// InvRemove, which know where its count lives.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "game/data/item_ids.h"
#include "game/data/item_lists.h"

namespace GameCoreData {

inline int Energy = 0;
inline int Gold = 0;
inline int Crystal = 0;
inline std::vector<t_invitem> lstInvItem;  // everything else, in order of first gain; one entry an id

// Grows with every change of them: the screen compares it each frame, so nobody has to tell it.
inline uint32_t InvRevision = 0;

void InvAdd(int id, int count);
void InvRemove(int id, int count, bool disable_log = false);
int InvSet(int item_id, int item_cnt);  // the new count minus the old one
int InvGetCount(int id);
bool InvCheck(int id, int count);  // at least so many are held
const t_invitem* InvGet(int id);
int GetInvItemCount(int item_id);  // from lstInvItem alone
void InvClear();

// The items of a group stand in for one another: those that are held, and how many they are in all.
std::vector<int> InvCGroupGetItems(int cgroup_id);
int InvCGroupGetCount(int cgroup_id);

void GiveInitItemsAtStart();             // a new game begins
inline bool bJustResetSaveFile = false;  // and is due, since the progress was reset
inline bool InitItemsDue = false;        // saved: the new player has not had the first things yet
void GiveInitItemsDue();                 // as soon as the table of them can be read

int GetEnergyMax();
int GetEnergyMax(int exp_level);

// The inventory's tabs: group k holds the items of ShopItemKind k. A filter brings its items to the front.
inline std::array<int, 6> lstInvGrpCnt{};  // gains since the tab was last looked at
int InvGrpGetCount(int grp_id);
const t_invitem* InvGrpGet(int grp_id, int filter_id, int id);
int InvGrpCntGet(int grp_id);
void InvGrpCntClear(int grp_id);

// What the player asks friends for. At most five.
inline std::vector<int> lstWishInvItem;
bool WishInvItemAdd(int item_id);
void WishInvItemRemove(int item_id);
void WishInvItemRemoveIndex(int index);
int WishInvItemCount();
int WishInvItemGet(int id);
bool WishIsInList(int item_id);

// Collections and friends speak of a profession (70 to 75); what is held is its item (1701, 1711...).
int ProfessionItem(int item_id);  // any other id is itself

// Bought items by a unique id, so that merging progress from another device credits none of them twice.
inline std::map<std::string, std::pair<int, int>, std::less<>> lstValuableItem;  // item id and count
void AddValuableItem(int item_id, int item_cnt);
bool AddValuableItemLo(const std::string& GUID, int item_id, int item_cnt);  // false: known already

inline bool DBNeedProfileUpdate = false;  // the platform's profile is out of date

// Tells the social hub what is held. Single changes reach it by themselves.
void QORN_UpdateGiftItemCount();
void QORN_UpdateResourceItemCount();

}  // namespace GameCoreData
