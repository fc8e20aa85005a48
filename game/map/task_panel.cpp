#include "game/map/task_panel.h"

void MapTaskPanel::UpdateTaskPanel(float) {}
void MapTaskPanel::HudTaskSetActiveID(int) {}
int MapTaskPanel::TaskAnimeListGetRemoveTaskID() const { return {}; }
Object MapTaskPanel::GetTaskIconGO(int, int) const { return {}; }
void MapTaskPanel::TaskListShowArrow(int, int) {}
void MapTaskPanel::TaskListShowArrowByTaskID(int) {}
void MapTaskPanel::UpdateTaskPanelCheatAdd(int) {}
void MapTaskPanel::UpdateWidgets() {}
void MapTaskPanel::ArrowHide() {}
void MapTaskPanel::SpeedUpFirstMissionArrow(float) {}
void MapTaskPanel::ShiftTop() {}
void MapTaskPanel::Forget(int) {}
