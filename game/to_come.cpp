// Operations whose rooms are not built yet. Whoever builds one deletes its lines here: the linker insists.
#include "game/map/launcher.h"
#include "game/map/offers.h"

namespace Launcher {

void PrefabWndNews() {}
void PrefabWndLevelUp() {}
void PrefabWndRankUp(int) {}
void PrefabWndStepOver() {}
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
void PrefabWndDirectory(int, bool, std::function<void()>, const GameCoreData::t_invitem_rnd&, int, bool) {}

}  // namespace Launcher

void MapOffers::OfferOpen(std::string_view, std::string_view) {}
void MapOffers::OfferDismiss(std::string_view, std::string_view) {}
void MapOffers::OfferAccept(std::string_view, std::string_view, std::string_view) {}
MapOffers::DealIcon MapOffers::HUDEventDealsIconGetPos(int) { return {}; }
