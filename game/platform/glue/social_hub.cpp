#include "game/platform/glue/social_hub.h"

#include <algorithm>
#include <limits>

#include "engine/assets/terms.h"
#include "engine/base/text.h"
#include "game/data/asks.h"
#include "game/data/collections.h"
#include "game/data/controllers.h"
#include "game/data/device.h"
#include "game/data/general.h"
#include "game/data/inventory.h"
#include "game/data/item_facts.h"
#include "game/data/levels.h"
#include "game/data/log_names.h"
#include "game/data/map_progress.h"
#include "game/data/services.h"
#include "game/data/settings.h"
#include "game/flow/start/platform.h"
#include "game/map/goods/offers.h"
#include "game/map/hud/hud.h"
#include "game/map/launcher.h"
#include "game/map/map_zoom.h"
#include "game/map/platform.h"
#include "game/map/registry.h"
#include "game/platform/bindings/service.h"
#include "game/platform/glue/dravo_script.h"
#include "game/platform/glue/zevro_stack.h"
#include "game/save/progress.h"

using namespace GameCoreData;

SocialHub::SocialHub(ZevroStack& stack) : mLobbex("res/demo_config", stack, stack, *this) {}

bool SocialHub::Open(std::string_view tab) {
    QORN_UpdateResourceItemCount();
    QORN_UpdateGiftItemCount();
    QORN_UpdateGiftNonConsumable();
    if (!mLobbex.Screen().SetState(zevro::STATE_Maximized)) return false;
    LogModeStats("QORN");
    ReportIngameProgress();
    mLobbex.ShowTab(tab);
    return true;
}

void SayNobodyAnswers() { Launcher::PrefabWndWarning("", "UI_HUB_OFFLINE", "BUTTON_OK"); }

void SocialHub::ReportIngameProgress() {
    if (!GetMapZoom()) return;
    DbgLog("ReportIngameProgress");
    const auto& opened = map_progress.LocationOpened;
    const int64_t longest = std::numeric_limits<int>::max();
    mLobbex.SetIngameData((DirectorySaveGet() / "progress.save").native());
    mLobbex.SetIngameStat("exp", static_cast<int>(std::clamp<int64_t>(Exp, 0, longest)));
    mLobbex.SetIngameStat("level", ExpLevelGet());
    mLobbex.SetIngameStat("collections", LifeTimeCollectionMadeCount);
    mLobbex.SetIngameStat("investigations", static_cast<int>(std::ranges::count_if(
                                                opened, [](int state) { return state > 1; })));
}

void SocialHub::DetectIfCheatBtnEnabled() { bCheatBtnEnabled = mLobbex.IsCurrentPlayerTester(); }

void SocialHub::OnPlayerLogin() {
    DbgLog("OnPlayerLogin");
    if (GetMapZoom()) map_progress.ReportIncLevelInTime = 1;
    DetectIfCheatBtnEnabled();
}

void SocialHub::OnPlayerChanging() {
    DbgLog("OnPlayerChanging");
    if (GetMapZoom()) Progress::SaveNow();
    ReportIngameProgress();
    DetectIfCheatBtnEnabled();
}

void SocialHub::OnShowPopup(std::string_view popupName) {
    DbgLog(Text::Cat("DravoScript::OnShowPopup ", popupName));
    if (const Ref<MapZoom> map = GetMapZoom()) map->offers.SchedulePopup(popupName);
}

void SocialHub::OnPopupClosed(std::string_view popupName) {
    DbgLog(Text::Cat("DravoScript::OnPopupClosed ", popupName));
    if (const Ref<MapZoom> map = GetMapZoom())
        map->registry.MapSubwndClose(Text::Cat("QORN_Popup_", popupName), true);
    QORNPopupOpenListRemove(popupName);
}

void SocialHub::OnLanguageChanged(std::string_view locale) {
    SetSystemLanguageID(locale);
    Terms::SetLanguage(GetSystemLanguage());
    if (const Ref<MapZoom> map = GetMapZoom()) map->hud.UpdateHUD();  // it holds finished texts
}

// ---- Functions for the rest of the game

namespace {

// Null until the glue has started.
qorn::NativeLobbex* Hub() { return GameDravoScript ? &GameDravoScript->Hub().mLobbex : nullptr; }

std::string HubName(int item_id) { return Text::Cat("inventory_", item_id); }

}  // namespace

namespace Glue {

bool IsPresent() { return Hub(); }

std::string LocaleID() { return Hub() ? zevro::GetContextDetails().LocaleID : ""; }

std::optional<std::string> GetPlayerName() {
    const std::string nick = Hub() ? Hub()->GetCurrentPlayer().Nick : "";
    return nick.empty() ? std::nullopt : std::optional(nick);
}

bool ForceShowPopup(std::string_view popupName) {
    DbgLog(Text::Cat("DravoScript::ForceShowPopup ", popupName));
    return Hub() && Hub()->ShowPopup(popupName);
}

bool IsConnected() { return Hub() && Hub()->IsConnected(); }

void OpenHub(std::string_view tab) {
    if (!GameDravoScript || !GameDravoScript->Hub().Open(tab)) SayNobodyAnswers();
}
bool TellAFriend() { return zevro::TellAFriend(); }

void SetWishList(const std::vector<int>& item_ids) {
    std::vector<std::string> names;
    std::ranges::transform(item_ids, std::back_inserter(names), HubName);
    if (Hub()) Hub()->SetWishlistItems(names);
}

void UpdateHelpRequestItemCount(int item_id) {
    const int id = ProfessionItem(item_id);
    if (Hub() && XmlGeneralDataFetch().hsHelpReq.contains(id))
        Hub()->SetHelpRequestItemCount(HubName(id), InvGetCount(id));
}

void QORN_SetGiftItemLocked(std::string_view name, bool locked) {
    if (Hub()) Hub()->SetGiftItemLocked(name, locked);
}
void QORN_SetConsumableGiftItemCount(std::string_view name, int count) {
    if (Hub()) Hub()->SetConsumableGiftItemCount(name, count);
}
void QORN_SetResourceItemCount(std::string_view name, int count) {
    if (Hub()) Hub()->SetResourceItemCount(name, count);
}

void SyncIngameData() {
    if (Hub()) Hub()->SyncIngameData();
}
void ReportIngameProgress() {
    if (GameDravoScript) GameDravoScript->Hub().ReportIngameProgress();
}

int QORN_GetFriendCount() { return Hub() ? Hub()->GetFriendCount() : 0; }

std::string QORN_GetIngameDataPayload() { return Hub() ? Hub()->GetIngameDataPayload().value_or("") : ""; }
void QORN_SetIngameDataPayload(std::string_view payload) {
    if (Hub()) Hub()->SetIngameDataPayload(payload);
}

}  // namespace Glue
