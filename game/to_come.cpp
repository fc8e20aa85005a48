// Operations whose rooms are not built yet. Whoever builds one deletes its lines here: the linker insists.
#include "game/map/launcher.h"
#include "game/map/level.h"
#include "game/map/offers.h"

namespace Launcher {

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
void PrefabWndJournal() {}
void PrefabWndCheat() {}
void PrefabWndCheatTask() {}
void PrefabWndCheatHO(int) {}
void PrefabWndLevelEstimate() {}

}  // namespace Launcher

void MapOffers::OfferOpen(std::string_view, std::string_view) {}
void MapOffers::OfferDismiss(std::string_view, std::string_view) {}
void MapOffers::OfferAccept(std::string_view, std::string_view, std::string_view) {}
MapOffers::DealIcon MapOffers::HUDEventDealsIconGetPos(int) { return {}; }
