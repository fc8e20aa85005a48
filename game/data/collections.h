// Collections: parts that the player finds are made into an award. And the album's order of them.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "game/data/item_lists.h"

namespace GameCoreData {

struct t_col_id_and_count {
    int id = 0;
    int count = 0;
    int task_id = 0;  // once this task is accomplished the part counts as found
};

struct t_xmlcolitem {
    int ID = 0;
    std::string title;
    int kind = 0;  // the album's group; kSceneryCollections, else of a profession
    int filter_kind = 0;
    int AwardColID = 0;  // the award; whoever holds one has made the collection
    int faction_id = 0;
    int trigger_finish_after_quest = 0;        // this task done also means made
    std::vector<t_col_id_and_count> ReqColID;  // the parts
    std::vector<t_col_id_and_count> ReqInvID;  // what else it takes
    std::vector<t_col_id_and_count> AwardInvID;
};

inline constexpr int kSceneryCollections = 6;

inline std::optional<std::vector<t_xmlcolitem>> lstCollectionItem;
void LoadXmlCollectionItems();
const std::vector<t_xmlcolitem>& CollectionItemGetList();
const t_xmlcolitem* CollectionItemGet(int id);
const t_xmlcolitem* CollectionFetchByAwardColID(int AwardColID);
int GetCollectionIDForItem(int find_item_id);  // by its award
bool CollectionIsAwardItem(int item_id);
bool CollectionIsProfessionItem(int item_id);  // the award of a collection that is no scenery
bool CollectionIsItemFor(int item_id);         // an award, a part or a requirement

enum CollectionReady { PartsFound = 1, ItemsHeld = 2, Ready = 3 };
int CollectionGetReadyStatus(int collection_id);
int CollectionGetReadyCount(int collection_id);         // how many times what is held would do
std::vector<int> CollectionGetAlmostReadyList();        // ids of all that can be made now
int WasCollectionMade(const t_xmlcolitem* collection);  // 0: no
bool CollectionMake(int collection_id);                 // takes the price; the caller hands out the award
inline int CollectionMadeCnt = 0;
inline int LifeTimeCollectionMadeCount = 0;
inline bool bFirstCollectionReady = false;

// The album's groups by kind, as positions in the table: in the order shown, and with those that a filter
// asks for in front (what is new, what is ready, what an errand wants). They keep still while the album is
// open, which calls ColGrpRecalcList as it opens.
inline std::array<std::array<std::vector<int>, 4>, 7> lstCollectionItemGroup;
void ColGrpRecalcList();
int ColGrpGetCount(int grp_id);
const t_xmlcolitem* ColGrpGet(int grp_id, int filter_id, int id);

}  // namespace GameCoreData
