// Operations whose rooms are not built yet. Whoever builds one deletes its lines here: the linker insists.
#include "game/map/launcher.h"
#include "game/map/level.h"

namespace Launcher {

// For a press that leads nowhere yet.
static void NotYet() { PrefabWndWarning("", "UI_NOT_YET", "BUTTON_OK"); }

void PrefabWndStepOver() {}
void PrefabWndShopHint(int, int) { Levels::Tell(&Level::ShopHintClose); }
void PrefabWndNoCrystalGold(int reason, int, std::function<void()>, int, std::function<void()>) {
    PrefabWndBank(reason == 1);
}
void PrefabWndNoEnergy(int, std::string_view) {}
void PrefabWndAddEnergy(std::string_view, int, const std::vector<int>&, int, int) { PrefabWndShop(1); }
void PrefabWndCollectionReady(int) {}
void PrefabWndCollectionWasAlreadyCreated(int) {}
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
