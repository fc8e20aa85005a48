#include <algorithm>
#include <array>

#include "platformlib/panel.h"
#include "platformlib/qorn.h"
#include "platformlib/service.h"

// A hub without a service behind it: one player, no friends, nothing to show. What must reach a server is
// answered with "no connection"; what the game only keeps in step is taken and forgotten.

struct qorn_AudioDevice {};
struct qorn_SystemDevice {};
struct qorn_LobbexDelegate {
    void* context;
    void (*OnLanguageChanged)(void* context, const char* locale);
};
struct qorn_FacebookAPI {};
struct qorn_Lobbex : zevro_MoreGamesUI {
    explicit qorn_Lobbex(const qorn_LobbexDelegate* game) : game(game) {}

    const qorn_LobbexDelegate* const game;
    qorn_FacebookAPI network;
    const std::string nick = The().Setting("player", "nick").value_or("");  // nobody told us
    std::string tab;
};

namespace {

constexpr std::array<const char*, 9> kLanguages = {"en", "ru", "it", "de", "es", "fr", "ja", "ko", "zh"};
constexpr std::array<const char*, 9> kLanguageNames = {
    "English", "Русский", "Italiano", "Deutsch", "Español", "Français", "日本語", "한국어", "中文"};

size_t CurrentLanguage() {
    const auto known = std::find(kLanguages.begin(), kLanguages.end(), The().locale.substr(0, 2));
    return known == kLanguages.end() ? 0 : static_cast<size_t>(known - kLanguages.begin());
}

void Choose(const qorn_Lobbex* hub, size_t language) {
    The().SetLocale(kLanguages[language]);
    if (hub && hub->game) hub->game->OnLanguageChanged(hub->game->context, kLanguages[language]);
}

template <class Callback, class... Values>
int32_t NoConnection(void* context, Callback callback, Values... values) {
    The().Answer(context, callback, qorn_RESULT_ERROR_CONNECTION_LOST, values...);
    return 1;
}

}  // namespace

// ---- what the game lends to the hub

qorn_AudioDevice* qorn_CAudioDevice_New(void*, void* (*)(void*, const void*, uint32_t, uint32_t, int32_t),
                                        void (*)(void*, void*), void (*)(void*, void*)) {
    return new qorn_AudioDevice;
}
void qorn_CAudioDevice_Delete(qorn_AudioDevice* self) { delete self; }

qorn_SystemDevice* qorn_CSystemDevice_New(void*, int32_t (*)(void*), void (*)(void*, int32_t)) {
    return new qorn_SystemDevice;
}
void qorn_CSystemDevice_Delete(qorn_SystemDevice* self) { delete self; }

qorn_LobbexDelegate* qorn_CLobbexDelegate_New(
    void* context, void (*)(void*, int32_t), void (*)(void*, int32_t), void (*)(void*), void (*)(void*),
    void (*)(void*), void (*)(void*, int32_t), void (*)(void*, const char*),
    void (*)(void*, const char*, const char*), int32_t (*)(void*, const char*),
    void (*)(void*, const char*, const char*), void (*)(void*, const char*, const char*),
    void (*)(void*, const char*), void (*)(void*, const char*), void (*)(void*, const char*),
    void (*)(void*, const char*, int32_t, const char* const*), void (*)(void*, const char*),
    void (*)(void*, const char*), void (*)(void*, const char*),
    void (*OnLanguageChanged)(void* context, const char* locale), void (*)(void*), void (*)(void*),
    void (*)(void*, const char*, void*, qorn_Done), void (*)(void*),
    void (*)(void*, const char*, const char*, int32_t, const char* const*, void*, qorn_Done),
    void (*)(void*, const char*, int32_t), void (*)(void*, const char*, int32_t),
    void (*)(void*, const char*, int32_t), void (*)(void*, const char*, int32_t), void (*)(void*),
    void (*)(void*, const char*)) {
    return new qorn_LobbexDelegate{context, OnLanguageChanged};
}
void qorn_CLobbexDelegate_Delete(qorn_LobbexDelegate* self) { delete self; }

// ---- the hub

qorn_Lobbex* qorn_CreateLobbex(const char*, zevro_GraphicsDevice*, qorn_AudioDevice*, qorn_SystemDevice*,
                               qorn_LobbexDelegate* lobbexDelegate) {
    return new qorn_Lobbex(lobbexDelegate);
}
zevro_MoreGamesUI* qorn_ILobbex_GetMoreGamesUI(qorn_Lobbex* hub) { return hub; }
qorn_FacebookAPI* qorn_ILobbex_GetFacebookAPI(qorn_Lobbex* hub) { return &hub->network; }
int32_t qorn_ILobbex_GetNetworkStatus(qorn_Lobbex*) { return 1; }

int32_t qorn_ILobbex_ShowTab(qorn_Lobbex* hub, const char* tabName) {
    if (hub) hub->tab = Text(tabName);
    return 0;
}
const char* qorn_ILobbex_GetCurrentTabName(qorn_Lobbex* hub) { return hub ? hub->tab.c_str() : nullptr; }

// Nothing pops up. Who wants to choose a language gets the next one.
int32_t qorn_ILobbex_ShowPopup(qorn_Lobbex* hub, const char* popupName) {
    if (Text(popupName) == "choose_language") Choose(hub, (CurrentLanguage() + 1) % kLanguages.size());
    return 0;
}
int32_t qorn_ILobbex_ShowPolicyPopup(qorn_Lobbex*, void* context, qorn_Callback callback) {
    The().Answer(context, callback, qorn_RESULT_OK);
    return 0;
}
int32_t qorn_ILobbex_ShowHelpRequestDialog(qorn_Lobbex*, const char*) { return 0; }
int32_t qorn_ILobbex_ShowClubItemRequestDialog(qorn_Lobbex*, const char*) { return 0; }

void qorn_ILobbex_ChooseLanguage(qorn_Lobbex* hub, const char* wanted) {
    const auto known = std::find(kLanguages.begin(), kLanguages.end(), Text(wanted));
    if (known != kLanguages.end()) Choose(hub, static_cast<size_t>(known - kLanguages.begin()));
}
const qorn_LanguagesInfo* qorn_ILobbex_GetSupportedLanguages(qorn_Lobbex*) {
    static qorn_LanguagesInfo info;
    info = {kLanguages.size(), kLanguages.data(), kLanguageNames.data(), kLanguages[CurrentLanguage()]};
    return &info;
}

// ---- players

// The device is the player's id; "player nick Ann" in the settings gives another name. The game asks for it
// every frame while it counts something up.
const qorn_Player* qorn_ILobbex_GetCurrentPlayer(qorn_Lobbex* hub) {
    static qorn_Player player;
    const char* const nick = hub->nick.c_str();
    player = {The().device.c_str(), nick, nick, "", "", 0, nullptr, 0, nullptr};
    return &player;
}
int32_t qorn_ILobbex_IsCurrentPlayerTester(qorn_Lobbex*) { return 0; }
int32_t qorn_ILobbex_IsProfileFilled(qorn_Lobbex*) { return 1; }
int32_t qorn_ILobbex_ChangePlayer(qorn_Lobbex*, const char*, const char*, void* context,
                                  qorn_Callback callback) {
    return NoConnection(context, callback);
}
int32_t qorn_ILobbex_SetPlayerParam(qorn_Lobbex*, const char*, const char*, void* context,
                                    qorn_Callback callback) {
    return NoConnection(context, callback);
}
int32_t qorn_ILobbex_ResetCurrentPlayerProgress(qorn_Lobbex*, void* context, qorn_Callback callback) {
    return NoConnection(context, callback);
}
int32_t qorn_ILobbex_DrawAvatar(qorn_Lobbex*, const char*, int32_t, int32_t, int32_t, int32_t, uint32_t) {
    return 0;
}
int32_t qorn_ILobbex_UnlockAvatar(qorn_Lobbex*, const char*) { return 0; }
int32_t qorn_ILobbex_GetPlayerAvatarId(qorn_Lobbex*, const char*, void* context,
                                       void (*callback)(void*, int32_t, const char*)) {
    return NoConnection(context, callback, "");
}

// ---- friends, gifts, visits

int32_t qorn_ILobbex_GetFriendCount(qorn_Lobbex*) { return 0; }
const qorn_Player* qorn_ILobbex_GetFriendByIndex(qorn_Lobbex*, int32_t) { return nullptr; }
const qorn_Player* qorn_ILobbex_GetFriendPlayer(qorn_Lobbex*, const char*) { return nullptr; }
int32_t qorn_ILobbex_GetInboxFriendRequestCount(qorn_Lobbex*) { return 0; }
const qorn_Player* qorn_ILobbex_GetInboxFriendRequestByIndex(qorn_Lobbex*, int32_t) { return nullptr; }
int32_t qorn_ILobbex_GetOutboxFriendRequestCount(qorn_Lobbex*) { return 0; }
const qorn_Player* qorn_ILobbex_GetOutboxFriendRequestByIndex(qorn_Lobbex*, int32_t) { return nullptr; }
int32_t qorn_ILobbex_GetDailyFriendCount(qorn_Lobbex*) { return 0; }
const qorn_Player* qorn_ILobbex_GetDailyFriendByIndex(qorn_Lobbex*, int32_t) { return nullptr; }
int32_t qorn_ILobbex_GetInboxGiftCount(qorn_Lobbex*) { return 0; }
const qorn_Gift* qorn_ILobbex_GetInboxGiftByIndex(qorn_Lobbex*, int32_t) { return nullptr; }
const qorn_GiftTypeInfo* qorn_ILobbex_GetGiftTypeInfo(qorn_Lobbex*, const char*) {
    static constexpr qorn_GiftTypeInfo kNone{};
    return &kNone;
}
int32_t qorn_ILobbex_SetWishlistItems(qorn_Lobbex*, int32_t, const char* const*) { return 1; }

int32_t qorn_ILobbex_VisitPlayer(qorn_Lobbex*, const char*, void* context,
                                 void (*callback)(void*, int32_t, const char*, size_t, const char* const*)) {
    return NoConnection(context, callback, "", 0, nullptr);
}
int32_t qorn_ILobbex_SendVisitActions(qorn_Lobbex*, const char*, int32_t, const char* const*, void* context,
                                      qorn_Callback callback) {
    return NoConnection(context, callback);
}
int32_t qorn_ILobbex_SendVisitAction(qorn_Lobbex*, const char*, const char*, const char*, void* context,
                                     qorn_Callback callback) {
    return NoConnection(context, callback);
}
int32_t qorn_ILobbex_ReceiveVisitActions(qorn_Lobbex*, void* context,
                                         void (*callback)(void*, int32_t, size_t, const qorn_VisitAction*)) {
    return NoConnection(context, callback, 0, nullptr);
}

// ---- the cloud copy of the progress, and what the player has

int32_t qorn_ILobbex_SetIngameData(qorn_Lobbex*, const char*) { return 1; }
int32_t qorn_ILobbex_SyncIngameData(qorn_Lobbex*, void* context, qorn_Callback callback) {
    return NoConnection(context, callback);
}
int32_t qorn_ILobbex_GetIngameDataUploadState(qorn_Lobbex*) { return 0; }
const char* qorn_ILobbex_GetIngameDataPayload(qorn_Lobbex*) { return The().payload.c_str(); }
void qorn_ILobbex_SetIngameDataPayload(qorn_Lobbex*, const char* text) { The().payload = Text(text); }
void qorn_ILobbex_MergeIngameDataPayload(qorn_Lobbex*, const char* text) {
    if (The().payload.empty()) The().payload = Text(text);
}
int32_t qorn_ILobbex_SetIngameStat(qorn_Lobbex*, const char*, int32_t) { return 1; }
int32_t qorn_ILobbex_SendIngameStats(qorn_Lobbex*, void* context, qorn_Callback callback) {
    return NoConnection(context, callback);
}
void qorn_ILobbex_EarnResource(qorn_Lobbex*, const char*, int32_t) {}
void qorn_ILobbex_SetResourceItemCount(qorn_Lobbex*, const char*, int32_t) {}
void qorn_ILobbex_SetGiftItemLocked(qorn_Lobbex*, const char*, int32_t) {}
void qorn_ILobbex_SetConsumableGiftItemCount(qorn_Lobbex*, const char*, int32_t) {}
void qorn_ILobbex_SetGiftItemsCollectionCollected(qorn_Lobbex*, const char*, int32_t) {}
void qorn_ILobbex_SetHelpRequestsCollectionCollected(qorn_Lobbex*, const char*, int32_t) {}
void qorn_ILobbex_SetHelpRequestItemCount(qorn_Lobbex*, const char*, int32_t) {}

// ---- purchases of the hub: there are none, the store has its own

void qorn_ILobbex_AddPurchaseItem(qorn_Lobbex*, const char*) {}
void qorn_ILobbex_EnumPurchaseItems(qorn_Lobbex*, void*, qorn_EnumPurchaseItem) {}
void qorn_ILobbex_EnumPurchaseItemsEx(qorn_Lobbex*, void*, void (*)(void*, const char*, const char*)) {}
void qorn_ILobbex_RestorePurchaseItems(qorn_Lobbex*, void*, qorn_EnumPurchaseItem) {}
void qorn_ILobbex_UpdatePurchaseInfo(qorn_Lobbex*, const char*, const char*, void* context,
                                     qorn_Callback callback) {
    NoConnection(context, callback);
}
int32_t qorn_ILobbex_GetSubscriptions(qorn_Lobbex*, void* context,
                                      void (*callback)(void*, int32_t, size_t, const qorn_Subscription*)) {
    return NoConnection(context, callback, 0, nullptr);
}
void qorn_ILobbex_ManageSubscriptions(qorn_Lobbex*) {}
int32_t qorn_ILobbex_StartPaidGiftPurchase(qorn_Lobbex*, const char*, void* context,
                                           void (*callback)(void*, int32_t, const char*, const char*)) {
    return NoConnection(context, callback, "", "");
}
int32_t qorn_ILobbex_CompletePaidGiftPurchase(qorn_Lobbex*, const char*) { return 0; }

// ---- community

int32_t qorn_ILobbex_GetServerTime(qorn_Lobbex*, void* context, void (*callback)(void*, int32_t, int32_t)) {
    return NoConnection(context, callback, 0);
}
int32_t qorn_ILobbex_PublishGameEvent(qorn_Lobbex*, const char*, void* context, qorn_Callback callback) {
    return NoConnection(context, callback);
}
int32_t qorn_ILobbex_GetVotingInfo(qorn_Lobbex*, const char*, const char*, int32_t, void* context,
                                   void (*callback)(void*, int32_t, qorn_VotingInfo)) {
    return NoConnection(context, callback, qorn_VotingInfo{});
}
int32_t qorn_ILobbex_SendVotes(qorn_Lobbex*, const char*, const char*, int32_t, void* context,
                               qorn_Callback callback) {
    return NoConnection(context, callback);
}
int32_t qorn_ILobbex_GetAmazonMomentsRewardInfo(qorn_Lobbex*, const char*, void* context,
                                                void (*callback)(void*, int32_t, int32_t)) {
    return NoConnection(context, callback, 0);
}
int32_t qorn_ILobbex_ConsumeAmazonMomentsReward(qorn_Lobbex*, const char*, void* context,
                                                void (*callback)(void*, int32_t, const char*)) {
    return NoConnection(context, callback, "");
}
int32_t qorn_ILobbex_JoinGroup(qorn_Lobbex*, const char*, void* context, qorn_Callback callback) {
    return NoConnection(context, callback);
}
int32_t qorn_ILobbex_GetGroupInfo(qorn_Lobbex*, const char*, int32_t, const char* const*, int32_t,
                                  void* context,
                                  void (*callback)(void*, int32_t, size_t, const qorn_GroupMember*)) {
    return NoConnection(context, callback, 0, nullptr);
}
int32_t qorn_ILobbex_GetClubInfo(qorn_Lobbex*, const char*, int32_t, const char* const*, void* context,
                                 void (*callback)(void*, int32_t, const qorn_Club*)) {
    static constexpr qorn_Club kNone{};
    return NoConnection(context, callback, &kNone);
}

// ---- the social network: nobody is logged in

int32_t qorn_IFacebookAPI_Login(qorn_FacebookAPI*, const char*, void* context, qorn_Callback callback) {
    return NoConnection(context, callback);
}
void qorn_IFacebookAPI_Logout(qorn_FacebookAPI*) {}
int32_t qorn_IFacebookAPI_Dialog(qorn_FacebookAPI*, const char*, const char*, void* context,
                                 qorn_Callback callback) {
    return NoConnection(context, callback);
}
const char* qorn_IFacebookAPI_GetAccessToken(qorn_FacebookAPI*) { return ""; }
int32_t qorn_IFacebookAPI_Get(qorn_FacebookAPI*, const char*, const char*, void* context,
                              qorn_Response callback) {
    The().Answer(context, callback, nullptr);
    return 1;
}
int32_t qorn_IFacebookAPI_Post(qorn_FacebookAPI*, const char*, const char*, void* context,
                               qorn_Response callback, const void*, int32_t) {
    The().Answer(context, callback, nullptr);
    return 1;
}
int32_t qorn_IFacebookAPI_Delete(qorn_FacebookAPI*, const char*, const char*, void* context,
                                 qorn_Response callback) {
    The().Answer(context, callback, nullptr);
    return 1;
}
