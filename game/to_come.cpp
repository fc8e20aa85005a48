// Operations whose rooms are not built yet. Whoever builds one deletes its lines here, and the linker insists.
#include <algorithm>

#include "engine/assets/terms.h"
#include "game/data/asks.h"
#include "game/flow/start/game_flow.h"
#include "game/flow/start/platform.h"
#include "game/map/launcher.h"
#include "game/map/platform.h"

namespace GameCoreData {

int HOLevelID() { return 0; }
int M3LevelID() { return 0; }

}  // namespace GameCoreData

namespace Glue {

bool IsPresent() { return false; }
bool IsInited() { return true; }
std::string DynXmlShortFileName() { return {}; }
std::optional<std::string> GetPlayerName() { return {}; }
std::string LocaleID() { return {}; }
void SetWishList(const std::vector<int>&) {}
void UpdateHelpRequestItemCount(int) {}
void QORN_SetGiftItemLocked(std::string_view, bool) {}
void QORN_SetConsumableGiftItemCount(std::string_view, int) {}
void QORN_SetResourceItemCount(std::string_view, int) {}
int QORN_GetFriendCount() { return 0; }
std::string QORN_GetIngameDataPayload() { return {}; }
void QORN_SetIngameDataPayload(std::string_view) {}
bool ForceShowPopup(std::string_view popupName) {   // who wants to choose a language gets the next one
    const auto all = Terms::Languages();
    const auto now = std::find(all.begin(), all.end(), Terms::Language());
    if (popupName == "choose_language" && now != all.end()) Terms::SetLanguage(now + 1 == all.end() ? all[0] : now[1]);
    return false;
}

}  // namespace Glue

namespace Launcher {

void PrefabWndCheat() {}
void PrefabWndLevelEstimate() {}
void PrefabWndDirectory(int, bool, std::function<void()>, const GameCoreData::t_invitem_rnd&, int, bool) {}

}  // namespace Launcher

namespace zevro {

void ShowOffer(std::string_view) {              // every offer ends at once: the start waits for that
    if (const Ref<GameFlow> flow = GameCoreData::GetGameFlow()) {
        flow->LandingOfferOpened();
        flow->LandingOfferClosed();
    }
}
std::string GetDynamicString(std::string_view, std::string_view default_value) { return std::string(default_value); }
void RequestPurchase(std::string_view) {}
void ConsumePurchase(std::string_view) {}
void report_inapp_purchase(std::string_view, std::string_view, std::string_view, std::string_view) {}
void report_item_buy_for_money(std::string_view, int, int) {}
void report_resource_change(std::string_view, int, int, int, int, int) {}
void report_state(bool) {}
void report_mode_tick(std::string_view) {}
void report_quest_receive(std::string_view) {}
void report_quest_complete(std::string_view) {}
void report_quest_cancel(std::string_view) {}
void report_mission_end(std::string_view, bool, std::string_view) {}
void report_game_quantum_end(std::string_view, uint32_t, uint32_t, bool, uint32_t, std::string_view, uint32_t, uint32_t) {}
void report_inc_level(uint32_t) {}
void report_item_receive_as_gift(std::string_view, uint32_t) {}
void report_item_earn(std::string_view, uint32_t) {}
void report_item_consume(std::string_view, uint32_t, std::string_view, uint32_t) {}
void report_item_consume_ext(std::string_view, uint32_t, std::string_view, uint32_t) {}
void report_input_type_event(std::string_view) {}
void report_locale_change(std::string_view, std::string_view) {}
void report_custom_event(std::string_view) {}
void report_sys(std::string_view) {}

}  // namespace zevro
