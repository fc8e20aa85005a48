// The column of quests beside the map. It shows one change after the other: an icon comes, slides up, goes.
// What it shows is in the progress; task_column.h draws it.
#pragma once

#include <functional>

#include "game/data/map_progress.h"
#include "game/map/feature.h"

class HUDTaskIcons;

class MapTaskPanel : public MapFeature {
public:
    using MapFeature::MapFeature;

    void UpdateTaskPanel(float DT);  // goes on with what it is doing, or begins the next change
    bool IsBusy() const;
    void HudTaskSetActiveID(int task_id);      // its icon comes to the top, as soon as the column rests
    int TaskAnimeListGetRemoveTaskID() const;  // whose icon is leaving, or 0
    Object GetTaskIconGO(int task_id, int oid) const;
    // The quest to go on with: 0 of the story, 1 of the faction.
    void TaskListShowArrow(int mode, int faction_id);
    void TaskListShowArrowByTaskID(int task_id);
    void Forget(int task_id);  // its icon, without a word

    void UpdateWidgets();
    void ArrowHide();  // the hint at its first icon
    void SpeedUpFirstMissionArrow(float new_wait);
    void ShiftTop();

    int HUDTaskContinueID = 0;  // where the player was sent last

private:
    void TakeOver();
    void BringToTop(int task_id);  // the map's arrow stays: it may point for this one already
    void Begin(GameCoreData::HUDTaskIconCMD what, size_t place, float time);
    void Finish();
    void GoOnAfterFilm();
    void ShowGone();
    void ShowNew(int task_id);
    void SetOut(int task_id);
    bool FailNext();
    bool AccomplishNext();
    void GiveNext();
    Ref<HUDTaskIcons> Column(int oid) const;
    void EachColumn(const std::function<void(HUDTaskIcons&)>& what);

    bool is_taken_over_ = false;
    int next_active_ = 0;  // comes to the top when nothing else moves
};
