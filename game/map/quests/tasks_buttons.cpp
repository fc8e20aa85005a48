#include "game/data/asks.h"
#include "game/data/ids/place_ids.h"
#include "game/data/items/inventory.h"
#include "game/data/places/locations.h"
#include "game/data/places/passes.h"
#include "game/data/player/map_progress.h"
#include "game/data/report_event.h"
#include "game/data/services.h"
#include "game/data/tools/log_names.h"
#include "game/map/director.h"
#include "game/map/hud/task_panel.h"
#include "game/map/launcher.h"
#include "game/map/levels/level.h"
#include "game/map/live_events.h"
#include "game/map/map_zoom.h"
#include "game/map/quests/tasks.h"
#include "game/map/registry.h"
#include "game/map/sounds.h"
#include "game/map/view/camera.h"
#include "game/save/progress.h"

using namespace GameCoreData;

void MapTasks::BtnTask(int task_id, bool) {
    const bool is_leaving =
        map.task_panel.TaskAnimeListGetRemoveTaskID() == task_id;  // its reward comes next
    if (is_leaving || map.camera.IsFingerMoving()) return;
    const int gate = CNWBO_SUBWNDISPAUSED | CNWBO_FLYINGPRESENT | (TaskIsActive(task_id) ? 0 : CNWBO_TASKADD);
    if (!map.director.TakeTap(gate, [=, this] { BtnTask(task_id, false); }) || !TaskIsActive(task_id)) return;
    map.sounds.AudioBtnClick();
    Launcher::PrefabWndTask(task_id, false);
}

void MapTasks::BtnEvent(int event_id) {
    if (!map.registry.CanNewWindowBeOpened(CNWBO_SUBWNDISPAUSED)) return;
    map.sounds.AudioBtnClick();
    LiveEvents::Open(event_id);
}

void MapTasks::ItemZoomAddOnClose(int item_id, int close_task_id) {
    if (item_id > 0) {
        InvAdd(item_id, 1);
        LogItemEarn(item_id, 1);
    }
    if (close_task_id > 0) TaskAccomplish(close_task_id);
    else if (item_id > 0) Progress::Save();
}

void MapTasks::DialogueBegins(const t_restaskitem& task) {
    if (std::exchange(map_progress.DialogueBegun, task.ID) == task.ID) return;  // it is told again
    ItemZoomAddOnClose(task.DlgZoomItemExtra > 0 ? task.DlgZoomInvItem : 0,
                       task.trigger_finish_close ? task.ID : 0);
    Progress::Save();
}

void MapTasks::DialogueEnds() {
    if (std::exchange(map_progress.DialogueBegun, 0) > 0) Progress::Save();
}

// ---- Reports of tutorial steps

void MapTasks::LogTutorStepComplete(int step_id, std::string_view name, std::string_view collection) {
    constexpr int kLastStep = 581;
    const int search = HOLevelID(), board = M3LevelID(),
              location = search  ? search
                         : board ? PlaceID::kMatch3
                                 : 0;
    ZevroReportEvent report("ce_tutor_step_complete");
    report.AddInt(step_id).AddStr(name).AddStr(location ? GetLocLogName(location) : "map");
    report.AddStr(location ? std::to_string(HOPassGet(location)) : "0");
    const Ref<Level> level = Levels::Running();
    report.AddStr(level ? level->ReportedMode() : "0").AddStr(Text::Cat(level ? level->ReportedNumber() : 0));
    report.AddStr(collection.empty() ? "0" : collection).Send();
    if (step_id == kLastStep) ZevroReportEvent("ce_tutorial_required_end").Send();
}

void MapTasks::LogTutorStepCompleteDelayed(int step_id, std::string_view name) {
    if (map_progress.dicLogTutorStepCompleteDelayed.try_emplace(step_id, name).second) Progress::Save();
}

void MapTasks::LogTutorStepCompleteRelease(int step_id) {
    const auto held_back = map_progress.dicLogTutorStepCompleteDelayed.extract(step_id);
    if (!held_back) return;
    LogTutorStepComplete(step_id, held_back.mapped());
    Progress::Save();
}

void MapTasks::LogTutorStepCompleteReleaseAll() {
    for (const auto& [step_id, name] : std::exchange(map_progress.dicLogTutorStepCompleteDelayed, {}))
        LogTutorStepComplete(step_id, name);
}
