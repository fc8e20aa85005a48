#include "game/data/items/collections.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "game/data/items/inventory.h"
#include "game/data/items/items.h"
#include "game/data/story/tasks.h"
#include "game/data/tools/log_names.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

namespace {

using Parts = std::vector<t_col_id_and_count>;

Parts ReadParts(Element row, const char* child) {
    Parts parts;
    for (const Element part : row.children(child)) {
        parts.push_back({NeedInt(part, "item_id"), NeedInt(part, "item_count"),
                         XMLReadInt(part, "trigger_finish_after_quest")});
        if (parts.back().count < 1) throw BadRow{part, "item_count"};
    }
    return parts;
}

bool IsHeld(const t_col_id_and_count& part) { return InvGetCount(part.id) >= part.count; }

bool IsFound(const t_col_id_and_count& part) {
    return (part.task_id > 0 && TaskIsAccomplished(part.task_id)) || IsHeld(part);
}

// A profession's collection has only one part, and all items of the part's group can replace it. Returns the
// ids, the preferred one first.
std::vector<int> ItemsForPart(int part_id) {
    std::vector<int> ids = {part_id == 77 ? 1701 : ProfessionItem(part_id)};
    for (const int id : InvCGroupGetItems(ShopItemGetCGroup(part_id))) {
        if (id != ids.front()) ids.push_back(id);
    }
    return ids;
}

bool ArePartsFound(const Parts& parts) {
    if (parts.size() >= 4 || parts.empty()) return std::ranges::all_of(parts, IsFound);
    return CollectionMaterialGetCount(parts.front().id) >= parts.front().count;
}

void PayParts(const Parts& parts) {
    if (parts.size() == 5) {  // the player keeps these
        for (const auto& part : parts) LogItemConsume(part.id, part.count);
    } else if (parts.size() == 4) {
        for (const auto& part : parts) InvRemove(part.id, part.count);
    } else if (!parts.empty()) {
        int due = parts.front().count;
        for (const int id : ItemsForPart(parts.front().id)) {
            const int paid = std::min(due, InvGetCount(id));
            InvRemove(id, paid);
            due -= paid;
        }
    }
}

}  // namespace

void LoadXmlCollectionItems() {
    lstCollectionItem.emplace();
    Table("BundleXMLShort/ItemData/itemdata_collections").Each("Collection", [](Element row) {
        t_xmlcolitem collection;
        collection.ID = NeedInt(row, "ID");
        collection.title = NeedText(row, "title");
        collection.kind = NeedInt(row, "kind");
        if (collection.kind < 0 || collection.kind > kSceneryCollections) throw BadRow{row, "kind"};
        collection.filter_kind = XMLReadInt(row, "filter_kind");
        collection.AwardColID = NeedInt(row, "ColAwardID");
        collection.faction_id = XMLReadInt(row, "faction_id");
        collection.trigger_finish_after_quest = XMLReadInt(row, "trigger_finish_after_quest");
        collection.ReqColID = ReadParts(row, "ReqColItem");
        collection.ReqInvID = ReadParts(row, "ReqInvItem");
        collection.AwardInvID = ReadParts(row, "Award");
        lstCollectionItem->push_back(std::move(collection));
    });
    ColGrpRecalcList();
}

const std::vector<t_xmlcolitem>& CollectionItemGetList() {
    if (!lstCollectionItem) LoadXmlCollectionItems();
    return *lstCollectionItem;
}

const t_xmlcolitem* CollectionItemGet(int id) {
    return Lookup(CollectionItemGetList(), &t_xmlcolitem::ID, id);
}

const t_xmlcolitem* CollectionFetchByAwardColID(int AwardColID) {
    return Lookup(CollectionItemGetList(), &t_xmlcolitem::AwardColID, AwardColID);
}

int GetCollectionIDForItem(int find_item_id) {
    const t_xmlcolitem* collection = CollectionFetchByAwardColID(find_item_id);
    return collection ? collection->ID : 0;
}

bool CollectionIsAwardItem(int item_id) { return CollectionFetchByAwardColID(item_id); }

bool CollectionIsProfessionItem(int item_id) {
    return std::ranges::any_of(CollectionItemGetList(), [&](const t_xmlcolitem& collection) {
        return collection.AwardColID == item_id && collection.kind != kSceneryCollections;
    });
}

bool CollectionIsItemFor(int item_id) {
    const auto asks = [&](const Parts& parts) {
        return Lookup(parts, &t_col_id_and_count::id, item_id) != nullptr;
    };
    return std::ranges::any_of(CollectionItemGetList(), [&](const t_xmlcolitem& collection) {
        return collection.AwardColID == item_id || asks(collection.ReqColID) || asks(collection.ReqInvID);
    });
}

int CollectionMaterialGetCount(int part_id) {
    int held = 0;
    for (const int id : ItemsForPart(part_id)) held = AddCounts(held, InvGetCount(id));
    return held;
}

int CollectionGetReadyStatus(int collection_id) {
    const t_xmlcolitem* collection = CollectionItemGet(collection_id);
    if (!collection) return 0;
    return (ArePartsFound(collection->ReqColID) ? PartsFound : 0) |
           (std::ranges::all_of(collection->ReqInvID, IsHeld) ? ItemsHeld : 0);
}

std::vector<int> CollectionGetAlmostReadyList() {
    std::vector<int> ids;
    for (const t_xmlcolitem& collection : CollectionItemGetList()) {
        if (collection.kind == kSceneryCollections && WasCollectionMade(&collection)) continue;
        if (CollectionGetReadyStatus(collection.ID) == Ready) ids.push_back(collection.ID);
    }
    return ids;
}

int WasCollectionMade(const t_xmlcolitem* collection) {
    if (!collection) return 0;
    if (const int held = InvGetCount(collection->AwardColID); held > 0) return held;
    const int task = collection->trigger_finish_after_quest;
    return task > 0 && TaskIsAccomplished(task) ? 1 : 0;
}

bool CollectionMake(int collection_id) {
    if (CollectionGetReadyStatus(collection_id) != Ready) return false;
    const t_xmlcolitem* collection = CollectionItemGet(collection_id);
    PayParts(collection->ReqColID);
    for (const auto& item : collection->ReqInvID) InvRemove(item.id, item.count);
    ++CollectionMadeCnt;
    return true;
}

void ColGrpRecalcList() {
    const auto& list = CollectionItemGetList();
    const bool made400 = WasCollectionMade(CollectionItemGet(400));
    const bool made430 = WasCollectionMade(CollectionItemGet(430));
    // Collections 400 and 430 are replaced in the album by 409 and 439 once the other one has been completed.
    const auto is_shown = [&](int id) {
        if (id == 400 || id == 409) return made430 == (id == 409);
        if (id == 430 || id == 439) return made400 == (id == 439);
        return true;
    };
    lstCollectionItemGroup = {};
    for (int i = 0; i < static_cast<int>(list.size()); ++i) {
        if (!is_shown(list[i].ID)) continue;
        for (auto& order : lstCollectionItemGroup[list[i].kind]) order.push_back(i);
    }
    const std::vector<int> ready = CollectionGetAlmostReadyList();
    for (auto& orders : lstCollectionItemGroup) {
        std::ranges::stable_partition(orders[1], [&](int i) { return list[i].ReqColID.size() < 2; });
        std::ranges::stable_partition(orders[2], [&](int i) { return Contains(ready, list[i].ID); });
    }
}

int ColGrpGetCount(int grp_id) {
    if (grp_id < 0 || grp_id > kSceneryCollections) return 0;
    return static_cast<int>(lstCollectionItemGroup[grp_id][0].size());
}

const t_xmlcolitem* ColGrpGet(int grp_id, int filter_id, int id) {
    const auto& list = CollectionItemGetList();  // loading the table also makes new groups
    if (id < 0 || id >= ColGrpGetCount(grp_id)) return nullptr;
    return &list[lstCollectionItemGroup[grp_id].at(filter_id)[id]];
}

}  // namespace GameCoreData
