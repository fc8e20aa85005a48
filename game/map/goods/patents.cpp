// A patent doubles purchases in the bank for some days. When one is due, it drops in the next level.
#include "game/data/items/time_bonus.h"
#include "game/data/player/levels.h"
#include "game/data/player/map_progress.h"
#include "game/data/story/tasks.h"
#include "game/data/trade/bank.h"
#include "game/map/encounters/night.h"
#include "game/save/progress.h"

using namespace GameCoreData;

namespace {
constexpr int kKnowsPatents = 201001029;  // task
constexpr int kLevelsBetween = 2, kLevelsBetweenForPayers = 5;
}  // namespace

bool MapNight::IsKingPatentPresent() const {
    const int last = map_progress.KingPatentPrevLevel;
    if (TimeBonusGetByKind(TIMEBONUS_KINGPATENT)) return false;
    if (last <= 0) return last == 0 && TaskWasGiven(kKnowsPatents);
    return ExpLevelGet() >= last + (OnceMonetizationHappened ? kLevelsBetweenForPayers : kLevelsBetween);
}

void MapNight::KingPatentWasGiven() {
    map_progress.KingPatentPrevLevel = ExpLevelGet();
    Progress::Save();
}
