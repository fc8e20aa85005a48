// Quests on the map: when they are given, finished and failed, and what follows from it. What happens at a
// bad moment waits in the progress until the map is free; then the column beside the map (task_panel.h) shows
// one change after the other.
//
// A quest is given: it may wait for a few won levels, for another quest's film, for its own film or for a tap
// on somebody who stands on the map; then its icon comes, and it is active. It ends: its icon goes, what
// follows from it is given, and its reward is due until the briefing has shown and paid it. A game that is
// closed in between goes on from there.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/factions.h"
#include "game/data/tasks.h"
#include "game/map/feature.h"

class MapTasks : public MapFeature {
public:
    using MapFeature::MapFeature;

    bool Step();  // every frame: the next thing that is due. True while the column shows a change

    // ---- Giving (tasks_giving.cpp)
    void TaskAddDelayed(int task_id, bool DontPreload);  // with its film, after films that it would disturb
    void TaskAddDelayedAdd(int task_id);                 // without either
    static void Queue(int task_id);  // the same before the map lives; it may wait for won levels
    bool TaskRealAdd(int task_id, int auto_open_mode);  // false: its film has to play first
    void TaskAddAndEndTrailer(int task_id, int auto_open_mode);
    int TaskStartTrailer(int task_id);  // 0: there is none, 1: it waits for a tap, 2: it plays
    void OfferForLevel();               // what waited for the player's level
    void OfferForRank(const GameCoreData::FactionRankUp& rank);  // and for this one
    void TaskBundleStart(int faction_id);                        // the next quest of its chain
    void TaskWithHODelayRemove();                                // a level was won: some quests wait for that

    // ---- Ending (tasks_ending.cpp)
    void TaskAccomplish(int task_id);            // now, with all consequences; saves
    void TaskAccomplishDelayedAdd(int task_id);  // as soon as the map is free
    void TaskFailureDelayedAdd(int task_id);
    void PayReward(int task_id);                // once, whoever asks how often
    bool TaskCheckItemAccomplish(int task_id);  // what is held may finish it
    void TaskNewItemAdded(int item_id);         // it finishes or starts something
    void TaskMiniGameCounterInc(int minigame_id, int task_id);

    // ---- Questions
    static bool CanBeHandledNow(int task_id);   // in this half of the day; false for one that nobody knows
    bool TaskAddDelayedIsEmpty() const;         // nothing can be given now
    int TaskAccomplishDelayedGetIndex() const;  // of the first one that may end now, or -1
    bool IsRewardDue() const;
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

    // ---- Buttons (tasks_buttons.cpp)
    void BtnTask(int task_id, bool force);
    void BtnEvent(int event_id);
    void ItemZoomAddOnClose(int item_id, int close_task_id);

    // ---- Reports of tutorial steps; a delayed one is sent when its window is left
    void LogTutorStepComplete(int step_id, std::string_view name, std::string_view collection = "0");
    void LogTutorStepCompleteDelayed(int step_id, std::string_view name);
    void LogTutorStepCompleteRelease(int step_id);
    void LogTutorStepCompleteReleaseAll();

private:
    static void OpenEvent(int event_id);
    void Offer(int task_id);  // TaskAddDelayed without a save
    bool WouldDisturb(const GameCoreData::t_restaskitem& task) const;
    void StartWaitingFilm();
    void OfferHeldBack();
    void ShowRewardDue();
    void CheckHeldItems();
    void OfferFollowers(int task_id);
    void OfferNextOfFaction(const GameCoreData::t_restaskitem& done);
    void FinishParents();
};
