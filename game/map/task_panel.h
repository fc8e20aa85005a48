// The column of quests beside the map. It shows one change after the other: an icon comes, slides up, goes.
#pragma once

#include "game/map/feature.h"

class MapTaskPanel : public MapFeature {
public:
    using MapFeature::MapFeature;

    void UpdateTaskPanel(float DT);            // one step of what it is doing, or the next change
    void HudTaskSetActiveID(int task_id);      // its icon comes to the top
    int TaskAnimeListGetRemoveTaskID() const;  // whose icon is leaving, or 0
    Object GetTaskIconGO(int task_id, int oid) const;
    void TaskListShowArrow(int mode,
                           int faction_id);  // the quest to go on with: 0 of the story, 1 of the faction
    void TaskListShowArrowByTaskID(int task_id);
    void UpdateTaskPanelCheatAdd(int task_id);  // an icon for a quest that was given without one
    void Forget(int task_id);                   // its icon, without a word
    void UpdateWidgets();
    void ArrowHide();  // the hint at its first icon
    void SpeedUpFirstMissionArrow(float new_wait);
    void ShiftTop();
};
