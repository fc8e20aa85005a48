#include "game/map/level.h"

std::vector<Ref<Level>> Levels::All() { return {}; }
Ref<Level> Levels::Running() { return {}; }
