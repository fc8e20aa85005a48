#include "game/map/event_icons.h"

void MapEventIcons::UpdateWidgets() {}
void MapEventIcons::EventForceRedrawOneSecond() {}
Object MapEventIcons::GetEventGO(int, int) const { return {}; }
void MapEventIcons::MakeIconVisible(int) {}

void MapEventIcons::FlyTo(int, Object) {}
