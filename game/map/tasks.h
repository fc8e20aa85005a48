// Quests on the map: when they are given, finished and failed, and what follows from it. What happens at a
// bad moment waits in a queue until the map is free; the panel beside the map shows one change after the
// other.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/map/feature.h"

class MapTasks : public MapFeature {
public:
    using MapFeature::MapFeature;

    // ---- Giving
    void TaskAddDelayed(int task_id, bool DontPreload);  // with its film, after films that it would disturb
    void TaskAddDelayedAdd(int task_id);
    bool TaskRealAdd(int task_id, int auto_open_mode);
    void TaskAddAndEndTrailer(int task_id, int auto_open_mode);
    int TaskStartTrailer(int task_id);  // 0: there is none, 1: it waits for a tap, 2: it plays
    void TaskNewItemAdded(int item_id);
    void TaskBundleStart(int faction_id);  // the next quest of its chain
    void TaskWithHODelayRemove();          // a level was won: some quests wait for that

    // ---- Ending
    void TaskAccomplish(int task_id);            // now, with all consequences; saves
    void TaskAccomplishDelayedAdd(int task_id);  // as soon as the map is free
    void TaskFailureDelayedAdd(int task_id);
    bool TaskCheckItemAccomplish(int task_id);  // what is held may finish it
    void TaskMiniGameCounterInc(int minigame_id, int task_id);

    // ---- Questions
    bool TaskAddDelayedIsEmpty() const;         // in the present half of the day
    int TaskAccomplishDelayedGetIndex() const;  // of the first one that may end now, or -1
    bool TaskAddDelayedCheck(int task_id) const;
    bool IsTaskAccomplishDelayed(int task_id) const;
    bool IsTaskFailureDelayed(int task_id) const;
    bool TaskIsWaitForClick(int task_id) const;  // somebody stands on the map and waits for a tap
    std::vector<int> GetTaskListThatNeedsItem(int item_id) const;
    bool IfItemRequiredBySomeTask(int item_id) const;
    int GetTaskStartIDForItem(int item_id) const;
    int GetTaskShouldPopupOnItemFound(int item_id) const;
    bool HOIsTutorialDefinedRegime(int location_id) const;  // a quest fixes how this place is searched
    bool HOIsCodeDefinedRegime(int location_id) const;
    std::string TaskSpecialGoalGet(int task_id) const;

    // ---- Places
    void ChangeLocationOpen(int location_id, int state);  // 0 closed, 1 ready to unlock, 2 open
    void UnlockFactionLocation(int faction_id);
    int LocationOpenedGetCount() const;

    // ---- Buttons
    void BtnTask(int task_id, bool force);
    void BtnEvent(int event_id);
    void ItemZoomAddOnClose(int item_id, int close_task_id);

    // ---- Reports of tutorial steps
    void LogTutorStepComplete(int step_id, std::string_view name, std::string_view collection = "0");
    void LogTutorStepCompleteDelayed(int step_id, std::string_view name);
    void LogTutorStepCompleteRelease(int step_id);
    void LogTutorStepCompleteReleaseAll();
};
