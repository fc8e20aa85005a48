// Stubs for windows that don't exist yet. Delete a stub when you add its window: the linker rejects
// duplicates.
#include "game/data/item_ids.h"
#include "game/map/launcher.h"

namespace Launcher {

void NotYet() { PrefabWndWarning("", "UI_NOT_YET", "BUTTON_OK"); }
bool IsEventToCome(int ID) {
    using namespace GameCoreData;
    return ID == ItemID::kAuction || ID == ItemID::kBattlePass || ID == ItemID::kGame;
}

void PrefabWndAuction(int) {}
void PrefabWndLottery(int) {}
void PrefabWndBattlePass(int) {}
void PrefabWndLoginReward() {}
void PrefabWndTreasury() {}
void PrefabWndMMG() {}

}  // namespace Launcher
