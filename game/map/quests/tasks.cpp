#include "game/map/quests/tasks.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "game/data/ids/item_ids.h"
#include "game/data/ids/task_kinds.h"
#include "game/data/items/inventory.h"
#include "game/data/places/half_of_day.h"
#include "game/data/places/locations.h"
#include "game/data/places/passes.h"
#include "game/data/player/map_progress.h"
#include "game/data/tools/formatting.h"
#include "game/map/films/trailers.h"
#include "game/map/map_zoom.h"

using namespace GameCoreData;

namespace {

constexpr int kOpen = 2;  // state of a location
constexpr int kBreaches = 3;
constexpr int kSocial[] = {210041001, 210041002, 210041003, 210041004, 210041005, 210041006, 210041010};

bool IsMissing(const t_invitem& item) { return !InvCheck(item.id, item.count); }

}  // namespace

// ---- Waiting tasks

bool MapTasks::CanBeHandledNow(int task_id) {
    const t_restaskitem* task = TaskGetByID(task_id);
    return task && IsNow(task->can_be_added_daynight);
}

bool MapTasks::TaskAddDelayedIsEmpty() const {
    return std::ranges::none_of(map_progress.lstTaskAddDelayed, CanBeHandledNow);
}

int MapTasks::TaskAccomplishDelayedGetIndex() const {
    const auto& queue = map_progress.lstTaskAccomplishDelayed;
    const auto found = std::ranges::find_if(queue, CanBeHandledNow);
    return found == queue.end() ? -1 : static_cast<int>(found - queue.begin());
}

bool MapTasks::IsRewardDue() const { return !map_progress.lstTaskRewardDue.empty(); }
bool MapTasks::TaskAddDelayedCheck(int task_id) const {
    return Contains(map_progress.lstTaskAddDelayed, task_id);
}
bool MapTasks::IsTaskAccomplishDelayed(int task_id) const {
    return Contains(map_progress.lstTaskAccomplishDelayed, task_id);
}
bool MapTasks::IsTaskFailureDelayed(int task_id) const {
    return Contains(map_progress.lstTaskFailureDelayed, task_id);
}

bool MapTasks::TaskIsWaitForClick(int task_id) const {
    const t_restaskitem* task = TaskGetByID(task_id);
    return task && task->trailer_start_id > 0 && map.trailers.WaitsForClick(task->trailer_start_id);
}

// ---- Tasks that need an item

std::vector<int> MapTasks::GetTaskListThatNeedsItem(int item_id) const {
    std::vector<int> needed_by;
    for (const int task_id : item_id == ItemID::kParcel ? std::vector<int>() : lstTask) {
        const t_restaskitem* task = TaskGetByID(task_id);
        if (!task) continue;
        const t_invitem* find = Lookup(task->ItemFind, &t_invitem::id, item_id);
        const bool finishes = task->ItemFind.empty() && task->trigger_finish_item == item_id;
        if (find ? IsMissing(*find) : finishes && InvGetCount(item_id) == 0) needed_by.push_back(task_id);
    }
    return needed_by;
}

bool MapTasks::IfItemRequiredBySomeTask(int item_id) const {
    return std::ranges::any_of(lstTask, [item_id](int task_id) {
        const t_restaskitem* task = TaskGetByID(task_id);
        return task && task->trigger_finish_item > 0 &&
               (task->trigger_finish_item == item_id || Lookup(task->ItemFind, &t_invitem::id, item_id));
    });
}

int MapTasks::GetTaskStartIDForItem(int item_id) const {
    for (const t_restaskitem& task : TaskGetList()) {
        const bool is_new = !TaskIsActive(task.ID) && !TaskIsAccomplished(task.ID);
        if (task.trigger_start_item == item_id && is_new) return task.ID;
    }
    return 0;
}

int MapTasks::GetTaskShouldPopupOnItemFound(int item_id) const {
    for (const int task_id : lstTask) {
        const t_restaskitem* task = TaskGetByID(task_id);
        const bool collects = task && task->ItemFind.size() >= 2 && !TaskIsAccomplished(task_id);
        if (collects && Lookup(task->ItemFind, &t_invitem::id, item_id)) return task_id;
    }
    return 0;
}

// ---- Locations

bool MapTasks::HOIsTutorialDefinedRegime(int location_id) const {
    return std::ranges::any_of(lstTask, [location_id](int task_id) {
        const FirstPlay* play = FirstPlayOf(task_id);
        return play && play->location_id == location_id && play->night == NightMode;
    });
}

bool MapTasks::HOIsCodeDefinedRegime(int location_id) const {
    const t_reshoitem* location = HOItemFetch(location_id);
    return location && location->GetTutorial(HOPassGet(location_id), HOSubPassGet(location_id));
}

void MapTasks::ChangeLocationOpen(int location_id, int state) {
    auto& locations = map_progress.LocationOpened;
    if (location_id < 0 || location_id >= std::ssize(locations)) return;
    const int before = std::exchange(locations[static_cast<size_t>(location_id)], state);
    if (state < kOpen || state == before) return;
    for (const int task_id : lstTask) {
        const t_restaskitem* task = TaskGetByID(task_id);
        if (task && task->trigger_finish_open_location == location_id) TaskAccomplishDelayedAdd(task_id);
    }
}

void MapTasks::UnlockFactionLocation(int faction_id) {
    FetchXmlHOData();
    const t_reshoitem* home =
        faction_id > 0 ? Lookup(*dicHOData, &t_reshoitem::loc_faction_id, faction_id) : nullptr;
    if (home && map_progress.StateOf(home->ID) == 0) ChangeLocationOpen(home->ID, 1);
}

int MapTasks::LocationOpenedGetCount() const {
    return static_cast<int>(
        std::ranges::count_if(map_progress.LocationOpened, [](int state) { return state >= kOpen; }));
}

std::string MapTasks::TaskSpecialGoalGet(int task_id) const {
    if (Contains(kSocial, task_id)) return GetTranslation(Text::Cat("T", task_id, "_GS"));
    if (task_id != TaskID::kFirstBreaches && task_id != TaskID::kDailyBreaches) return {};
    const int closed = kBreaches - static_cast<int>(map_progress.BreachList.size());
    const std::string goal = GetTranslation(Text::Cat("T", task_id, "_REALGOAL"));
    return closed >= kBreaches ? Text::Cat(goal, '\n', closed, '/', kBreaches)
                               : Text::Cat(goal, "\n<color=\"red\">", closed, "</color>/", kBreaches);
}
