#include "game/map/tasks.h"

#include <algorithm>

#include "game/data/map_progress.h"
#include "game/map/task_queues.h"

void MapTasks::TaskAddDelayed(int, bool) {}
void MapTasks::TaskAddDelayedAdd(int) {}
bool MapTasks::TaskRealAdd(int, int) { return {}; }
void MapTasks::TaskAddAndEndTrailer(int, int) {}
int MapTasks::TaskStartTrailer(int) { return {}; }
void MapTasks::TaskNewItemAdded(int) {}
void MapTasks::TaskBundleStart(int) {}
void MapTasks::TaskWithHODelayRemove() {}
void MapTasks::TaskAccomplish(int) {}
void MapTasks::TaskAccomplishDelayedAdd(int) {}
void MapTasks::TaskFailureDelayedAdd(int) {}
bool MapTasks::TaskCheckItemAccomplish(int) { return {}; }
void MapTasks::TaskMiniGameCounterInc(int, int) {}
bool MapTasks::TaskAddDelayedIsEmpty() const { return TaskQueues::TaskAddDelayedIsEmpty(); }
int MapTasks::TaskAccomplishDelayedGetIndex() const { return TaskQueues::TaskAccomplishDelayedGetIndex(); }
bool MapTasks::TaskAddDelayedCheck(int) const { return {}; }
bool MapTasks::IsTaskAccomplishDelayed(int) const { return {}; }
bool MapTasks::IsTaskFailureDelayed(int) const { return {}; }
bool MapTasks::TaskIsWaitForClick(int) const { return {}; }
std::vector<int> MapTasks::GetTaskListThatNeedsItem(int) const { return {}; }
bool MapTasks::IfItemRequiredBySomeTask(int) const { return {}; }
int MapTasks::GetTaskStartIDForItem(int) const { return {}; }
int MapTasks::GetTaskShouldPopupOnItemFound(int) const { return {}; }
bool MapTasks::HOIsTutorialDefinedRegime(int) const { return {}; }
bool MapTasks::HOIsCodeDefinedRegime(int) const { return {}; }
std::string MapTasks::TaskSpecialGoalGet(int) const { return {}; }
void MapTasks::ChangeLocationOpen(int, int) {}
void MapTasks::UnlockFactionLocation(int) {}
int MapTasks::LocationOpenedGetCount() const {
    return static_cast<int>(std::ranges::count_if(GameCoreData::map_progress.LocationOpened,
                                                  [](int state) { return state > 1; }));
}
void MapTasks::BtnTask(int, bool) {}
void MapTasks::BtnEvent(int) {}
void MapTasks::ItemZoomAddOnClose(int, int) {}
void MapTasks::LogTutorStepComplete(int, std::string_view, std::string_view) {}
void MapTasks::LogTutorStepCompleteDelayed(int, std::string_view) {}
void MapTasks::LogTutorStepCompleteRelease(int) {}
void MapTasks::LogTutorStepCompleteReleaseAll() {}
