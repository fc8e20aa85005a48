// Tasks that wait for the map's attention (GameCoreData::map_progress keeps them). Some can be handled by day
// only, some only at night: until then they hold nobody up.
#pragma once

namespace TaskQueues {

bool CanBeHandledNow(int task_id);    // false for a task that the game doesn't know
bool TaskAddDelayedIsEmpty();         // nothing to be given now
int TaskAccomplishDelayedGetIndex();  // the first that can be finished now; -1: none

// To be given, unless it was before; some tasks wait for a number of plays first.
void TaskAddDelayed(int task_id);

}  // namespace TaskQueues
