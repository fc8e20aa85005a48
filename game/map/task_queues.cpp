#include "game/map/task_queues.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "game/data/map_progress.h"
#include "game/data/passes.h"
#include "game/data/tasks.h"

namespace TaskQueues {

bool CanBeHandledNow(int task_id) {
    const GameCoreData::t_restaskitem* task = GameCoreData::TaskGetByID(task_id);
    if (!task) return false;
    const int now = GameCoreData::NightMode ? 2 : 1;
    return task->can_be_added_daynight == 0 || task->can_be_added_daynight == now;
}

bool TaskAddDelayedIsEmpty() {
    return std::ranges::none_of(GameCoreData::map_progress.lstTaskAddDelayed, CanBeHandledNow);
}

int TaskAccomplishDelayedGetIndex() {
    const auto& queue = GameCoreData::map_progress.lstTaskAccomplishDelayed;
    const auto found = std::ranges::find_if(queue, CanBeHandledNow);
    return found == queue.end() ? -1 : static_cast<int>(found - queue.begin());
}

void TaskAddDelayed(int task_id) {
    GameCoreData::MapProgress& waiting = GameCoreData::map_progress;
    const GameCoreData::t_restaskitem* task = GameCoreData::TaskGetByID(task_id);
    const bool queued = Contains(waiting.lstTaskAddDelayed, task_id);
    if (!task || queued || GameCoreData::TaskWasGiven(task_id)) return;
    if (task->ho_delayed > 0) {
        waiting.dicTaskAddHODelayed.emplace(task_id, task->ho_delayed);
    } else {
        waiting.lstTaskAddDelayed.push_back(task_id);
    }
}

}  // namespace TaskQueues
