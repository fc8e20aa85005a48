#include "game/map/hud/task_panel.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "game/data/ids/task_kinds.h"
#include "game/data/ids/trigger_ids.h"
#include "game/data/player/map_progress.h"
#include "game/data/story/tasks.h"
#include "game/data/story/triggers.h"
#include "game/map/encounters/night.h"
#include "game/map/films/trailers.h"
#include "game/map/goods/rewards.h"
#include "game/map/hud/hud.h"
#include "game/map/hud/task_column.h"
#include "game/map/launcher.h"
#include "game/map/map_zoom.h"
#include "game/map/quests/arrows.h"
#include "game/map/quests/tasks.h"
#include "game/map/registry.h"
#include "game/map/sounds.h"
#include "game/save/progress.h"

using namespace GameCoreData;
using enum HUDTaskIconCMD;

namespace {

std::vector<t_taskanime_item>& Icons() { return map_progress.TaskAnimeList; }

size_t PlaceOf(int task_id) {
    return static_cast<size_t>(std::ranges::find(Icons(), task_id, &t_taskanime_item::task_id) -
                               Icons().begin());
}

}  // namespace

bool MapTaskPanel::IsBusy() const { return map_progress.taskanime_cmd_id != NONE; }

// Prepares the saved panel after a load. An interrupted change starts again, because its quest is still
// waiting. Icons without a quest, which older progress may have, are removed.
void MapTaskPanel::TakeOver() {
    is_taken_over_ = true;
    map_progress.taskanime_cmd_id = NONE;
    std::vector<t_taskanime_item> icons;
    for (const t_taskanime_item& icon : std::exchange(Icons(), {})) {
        const bool is_known = TaskIsActive(icon.task_id) || map.tasks.TaskAddDelayedCheck(icon.task_id);
        const bool is_new = !Lookup(icons, &t_taskanime_item::task_id, icon.task_id);
        if (!icon.removed && HasIcon(icon.task_id) && is_known && is_new) icons.push_back(icon);
    }
    Icons() = icons;
}

void MapTaskPanel::UpdateTaskPanel(float DT) {
    if (!is_taken_over_) TakeOver();
    float& time = map_progress.taskanime_cmd_time;
    const auto count = [&] {
        if ((time -= DT) <= 0) Finish();
    };
    if (map_progress.taskanime_cmd_id == SHIFT_UP) return count();
    if (map.trailers.TrailerIsPlaying(false) || map.rewards.MapFlyingItemIfPresent() ||
        map.night.Day2NightIsInTransition())
        return;
    if (map_progress.taskanime_cmd_id == PLAYTRAILER || map_progress.taskanime_cmd_id == PLAYTRAILERDLG) {
        return GoOnAfterFilm();
    }
    if (IsBusy()) {
        const bool begins = std::exchange(map_progress.taskanime_cmd_playsnd, false);
        if (begins) map.sounds.AudioFinalAddQuestIcon();
        return count();
    }
    if (FailNext() || AccomplishNext() || map.registry.MapSubwndIsPaused()) return;
    if (const int task_id = std::exchange(next_active_, 0)) return BringToTop(task_id);
    if (!map_progress.bScheduleWndLevelUp && map.tasks.TaskAccomplishDelayedGetIndex() < 0) GiveNext();
}

void MapTaskPanel::Begin(HUDTaskIconCMD what, size_t place, float time) {
    map_progress.taskanime_cmd_id = what;
    map_progress.taskanime_cmd_off = static_cast<int>(place);
    map_progress.taskanime_cmd_time = time;
}

void MapTaskPanel::Finish() {
    const HUDTaskIconCMD what = std::exchange(map_progress.taskanime_cmd_id, NONE);
    const auto place = static_cast<size_t>(map_progress.taskanime_cmd_off);
    map_progress.taskanime_cmd_time = 0;
    if (what == SHIFT_UP) ShowGone();
    if (place >= Icons().size() || (what != REMOVE && what != ADD)) return;
    const int task_id = Icons()[place].task_id;
    if (what == REMOVE) {
        Icons()[place].removed = true;
        if (place + 1 < Icons().size()) {
            Begin(SHIFT_UP, place, HUDTaskIcons::kShiftUp);
            map.sounds.AudioFinalQuestbarSlide();
        } else {
            ShowGone();
        }
        SetOut(task_id);
    } else {
        const t_restaskitem* task = TaskGetByID(task_id);
        const bool opens =
            task && (task->designed_trailer_start_id > 0 || map_progress.lstTaskAddDelayed.size() == 1);
        if (map.tasks.TaskRealAdd(task_id, opens ? task->auto_open : 0)) {
            std::erase(map_progress.lstTaskAddDelayed, task_id);
        }
        Progress::Save();
    }
}

void MapTaskPanel::ShowGone() {
    std::erase_if(Icons(), [](const t_taskanime_item& icon) { return icon.removed; });
    UpdateWidgets();
}

// The icon is gone: finishes the quest, or fails it.
void MapTaskPanel::SetOut(int task_id) {
    if (map.tasks.IsTaskAccomplishDelayed(task_id)) return map.tasks.TaskAccomplish(task_id);
    if (std::erase(map_progress.lstTaskFailureDelayed, task_id)) GameCoreData::TaskFailure(task_id);
    Progress::Save();
}

// ---- The next change

bool MapTaskPanel::FailNext() {
    if (map_progress.lstTaskFailureDelayed.empty()) return false;
    const int task_id = map_progress.lstTaskFailureDelayed.front();
    if (const size_t place = PlaceOf(task_id); place < Icons().size()) {
        Begin(REMOVE, place, HUDTaskIcons::kRemove);
        map.sounds.AudioFinalRemoveQuestIcon();
    } else {
        SetOut(task_id);
    }
    return true;
}

bool MapTaskPanel::AccomplishNext() {
    const int index = map.tasks.TaskAccomplishDelayedGetIndex();
    if (index < 0) return false;
    const int task_id = map_progress.lstTaskAccomplishDelayed[index];
    if (task_id == TaskID::kDecree &&
        !TriggerGet(TriggerID::kDecreeSeen)) {  // the player reads the decree first
        TriggerSet(TriggerID::kDecreeSeen);
        Progress::Save();
        Launcher::PrefabWndItemZoom(TaskID::kDecree, 0, 0, true);
    } else if (const size_t place = PlaceOf(task_id); place < Icons().size()) {
        Begin(REMOVE, place, HUDTaskIcons::kRemove);
        map.sounds.AudioFinalRemoveQuestIcon();
    } else if (TaskIsAccomplished(task_id)) {
        std::erase(map_progress.lstTaskAccomplishDelayed, task_id);
    } else {
        map.tasks.TaskAccomplish(task_id);
    }
    return true;
}

void MapTaskPanel::GiveNext() {
    auto& queue = map_progress.lstTaskAddDelayed;
    std::erase_if(queue, TaskWasGiven);
    const t_restaskitem* next = nullptr;
    for (const int task_id : queue) {
        const t_restaskitem* task = TaskGetByID(task_id);
        if (MapTasks::CanBeHandledNow(task_id) && (!next || task->priority < next->priority)) next = task;
    }
    if (next && HasIcon(next->ID)) return ShowNew(next->ID);
    if (next) {
        const int task_id = next->ID;
        if (map.tasks.TaskRealAdd(task_id, 0)) std::erase(queue, task_id);
        else Begin(PLAYTRAILERDLG, 0, 0);
        Progress::Save();
        return;
    }
    // An active quest without an icon was given by a script or comes from older progress.
    const auto hidden = std::ranges::find_if(
        lstTask, [](int task_id) { return HasIcon(task_id) && PlaceOf(task_id) == Icons().size(); });
    if (hidden != lstTask.end()) ShowNew(*hidden);
}

void MapTaskPanel::ShowNew(int task_id) {
    const bool plays_film = !TaskIsActive(task_id) && map.tasks.TaskStartTrailer(task_id) == 2;
    std::erase_if(Icons(), [=](const t_taskanime_item& icon) { return icon.task_id == task_id; });
    Icons().insert(Icons().begin(), {task_id, false});
    Begin(PLAYTRAILER, 0, 0);
    if (!plays_film) GoOnAfterFilm();
    Progress::Save();
}

void MapTaskPanel::GoOnAfterFilm() {
    const bool is_dialogue = map_progress.taskanime_cmd_id == PLAYTRAILERDLG;
    map_progress.taskanime_cmd_id = NONE;
    if (is_dialogue || Icons().empty()) return;
    const t_restaskitem* task = TaskGetByID(Icons().front().task_id);
    map_progress.taskanime_cmd_playsnd = true;
    Begin(ADD, 0, task && task->ID == TaskID::kDecree ? 0.01f : HUDTaskIcons::kAdd);
    if (task && task->auto_open == 1 && !TaskIsActive(task->ID)) Launcher::PrefabWndDialogTask(task->ID);
}

// ---- The quest to continue with

void MapTaskPanel::HudTaskSetActiveID(int task_id) {
    if (IsBusy()) {
        next_active_ = task_id;
        return;
    }
    map.arrows.MapArrowHide();
    BringToTop(task_id);
}

void MapTaskPanel::BringToTop(int task_id) {
    const size_t place = PlaceOf(task_id);
    if (place >= Icons().size()) return;
    if (place == 0) return SpeedUpFirstMissionArrow(0.5f);
    const auto first = Icons().begin();
    std::rotate(first, first + static_cast<ptrdiff_t>(place), first + static_cast<ptrdiff_t>(place) + 1);
    Begin(SWITCH, place, HUDTaskIcons::kSwitch);
    ShiftTop();
    SpeedUpFirstMissionArrow(2.5f);
    Progress::Save();
}

void MapTaskPanel::TaskListShowArrowByTaskID(int task_id) {
    if (PlaceOf(task_id) >= Icons().size()) return;
    HUDTaskContinueID = task_id;
    HudTaskSetActiveID(task_id);
}

void MapTaskPanel::TaskListShowArrow(int mode, int faction_id) {
    int chosen = 0;
    for (const t_taskanime_item& icon : Icons()) {
        const int faction = TaskGetFactionID(icon.task_id);
        if (mode == 1 && faction > 0 && (faction == faction_id || chosen == 0)) chosen = icon.task_id;
    }
    for (const t_taskanime_item& icon : chosen ? std::vector<t_taskanime_item>() : Icons()) {
        const t_restaskitem* task = TaskGetByID(icon.task_id);
        if (task && task->is_scenery) chosen = icon.task_id;
    }
    if (chosen) HUDTaskContinueID = chosen;
    HudTaskSetActiveID(HUDTaskContinueID);
}

int MapTaskPanel::TaskAnimeListGetRemoveTaskID() const {
    const auto place = static_cast<size_t>(map_progress.taskanime_cmd_off);
    return map_progress.taskanime_cmd_id == REMOVE && place < Icons().size() ? Icons()[place].task_id : 0;
}

void MapTaskPanel::Forget(int task_id) {
    map_progress.taskanime_cmd_id = NONE;  // positions change, so the current change starts again
    std::erase_if(Icons(), [=](const t_taskanime_item& icon) { return icon.task_id == task_id; });
    UpdateWidgets();
}

// ---- The columns

void MapTaskPanel::EachColumn(const std::function<void(HUDTaskIcons&)>& what) {
    for (const Object& column : map.hud.Widget("HUD_LEFT").All()) {
        if (const Ref<HUDTaskIcons> icons = column.Get<HUDTaskIcons>()) what(*icons);
    }
}

Ref<HUDTaskIcons> MapTaskPanel::Column(int oid) const {
    return map.hud.Widget(oid, "HUD_LEFT").Get<HUDTaskIcons>();
}

Object MapTaskPanel::GetTaskIconGO(int task_id, int oid) const {
    const Ref<HUDTaskIcons> column = Column(oid);
    return column && TaskIsActive(task_id) ? column->IconOf(task_id) : Object();
}

void MapTaskPanel::UpdateWidgets() { EachColumn(&HUDTaskIcons::UpdateWidgets); }
void MapTaskPanel::ArrowHide() { EachColumn(&HUDTaskIcons::ArrowHide); }
void MapTaskPanel::ShiftTop() { EachColumn(&HUDTaskIcons::ShiftTop); }

void MapTaskPanel::SpeedUpFirstMissionArrow(float new_wait) {
    EachColumn([=](HUDTaskIcons& column) { column.SpeedUpFirstMissionArrow(new_wait); });
}
