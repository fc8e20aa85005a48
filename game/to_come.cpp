// Operations whose rooms are not built yet. Whoever builds one deletes its lines here: the linker insists.
#include "game/map/launcher.h"

namespace Launcher {

void NotYet() { PrefabWndWarning("", "UI_NOT_YET", "BUTTON_OK"); }
bool IsEventToCome(int ID) { return ID == 900 || ID == 904 || ID == 908; }

void PrefabWndStepOver() {}
void PrefabWndAuction(int) {}
void PrefabWndLottery(int) {}
void PrefabWndBattlePass(int) {}
void PrefabWndLoginReward() {}
void PrefabWndTreasury() {}
void PrefabWndMMG() {}
void PrefabWndJournal() { NotYet(); }
void PrefabWndServerRating() { NotYet(); }
void PrefabWndCheat() {}
void PrefabWndCheatTask() {}
void PrefabWndCheatHO(int) {}
void PrefabWndLevelEstimate() {}

}  // namespace Launcher
