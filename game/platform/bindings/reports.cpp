#include "game/platform/bindings/reports.h"

#include "game/platform/bindings/library.h"
#include "platformlib/reports.h"

namespace zevro {

void report_sys(std::string_view url) { LIBRARY(report_sys)(url); }
void report_unlock_full() { LIBRARY(report_unlock_full)(); }
void report_achievement(std::string_view achievementId) { LIBRARY(report_achievement)(achievementId); }
void report_ver(std::string_view versionId) { LIBRARY(report_ver)(versionId); }
void report_quest_receive(std::string_view questId) { LIBRARY(report_quest_receive)(questId); }
void report_quest_complete(std::string_view questId) { LIBRARY(report_quest_complete)(questId); }
void report_quest_cancel(std::string_view questId) { LIBRARY(report_quest_cancel)(questId); }
void report_mission_start(std::string_view missionId) { LIBRARY(report_mission_start)(missionId); }
void report_mission_end(std::string_view missionId, bool success, std::string_view outcomeId) {
    LIBRARY(report_mission_end)(missionId, success, outcomeId);
}
void report_inc_level(uint32_t level) { LIBRARY(report_inc_level)(level); }
void report_game_quantum_begin(std::string_view challengeAxisId, uint32_t quantum, uint32_t grind) {
    LIBRARY(report_game_quantum_begin)(challengeAxisId, quantum, grind);
}
void report_game_quantum_prolongation(std::string_view challengeAxisId, uint32_t quantum, uint32_t grind,
                                      std::string_view reasonId) {
    LIBRARY(report_game_quantum_prolongation)(challengeAxisId, quantum, grind, reasonId);
}
void report_game_quantum_end(std::string_view challengeAxisId, uint32_t quantum, uint32_t grind, bool success,
                             uint32_t duration, std::string_view outcomeId, uint32_t progress,
                             uint32_t progressMax) {
    LIBRARY(report_game_quantum_end)
    (challengeAxisId, quantum, grind, success, duration, outcomeId, progress, progressMax);
}
void report_social_action(std::string_view serviceId, std::string_view actionId) {
    LIBRARY(report_social_action)(serviceId, actionId);
}
void report_resource_change(std::string_view resourceId, uint32_t amount, uint32_t amountSpent,
                            uint32_t amountEarned, uint32_t amountBought, uint32_t amountReceived) {
    LIBRARY(report_resource_change)
    (resourceId, amount, amountSpent, amountEarned, amountBought, amountReceived);
}
void report_resource_change_ex(std::string_view typeId, std::string_view resourceId, uint32_t amount,
                               int32_t amountChanged, std::string_view actionId, std::string_view channelId,
                               std::string_view sourceId, uint32_t grind, std::string_view purchaseId) {
    LIBRARY(report_resource_change_ex)
    (typeId, resourceId, amount, amountChanged, actionId, channelId, sourceId, grind, purchaseId);
}
void report_item_buy_for_money(std::string_view itemId, uint32_t itemsBought, uint32_t centsSpent) {
    LIBRARY(report_item_buy_for_money)(itemId, itemsBought, centsSpent);
}
void report_item_buy_for_resource(std::string_view itemId, uint32_t itemsBought, std::string_view resourceId,
                                  uint32_t amountSpent) {
    LIBRARY(report_item_buy_for_resource)(itemId, itemsBought, resourceId, amountSpent);
}
void report_item_receive_as_gift(std::string_view itemId, uint32_t itemsReceived) {
    LIBRARY(report_item_receive_as_gift)(itemId, itemsReceived);
}
void report_item_consume(std::string_view itemId, uint32_t itemsSpent, std::string_view challengeAxisId,
                         uint32_t quantum) {
    LIBRARY(report_item_consume)(itemId, itemsSpent, challengeAxisId, quantum);
}
void report_item_consume_ext(std::string_view itemId, uint32_t itemsSpent, std::string_view challengeAxisId,
                             uint32_t quantum) {
    LIBRARY(report_item_consume_ext)(itemId, itemsSpent, challengeAxisId, quantum);
}
void report_item_earn(std::string_view itemId, uint32_t itemsEarned) {
    LIBRARY(report_item_earn)(itemId, itemsEarned);
}
void report_fb_post(std::string_view senderId, std::string_view resultId) {
    LIBRARY(report_fb_post)(senderId, resultId);
}
void report_fb_invite(std::string_view senderId, std::string_view resultId, uint32_t friends) {
    LIBRARY(report_fb_invite)(senderId, resultId, friends);
}
void report_mode_tick(std::string_view modeId) { LIBRARY(report_mode_tick)(modeId); }
void report_custom_event(std::string_view message) { LIBRARY(report_custom_event)(message); }
void report_ab_test(std::string_view testId, uint32_t groupNumber) {
    LIBRARY(report_ab_test)(testId, groupNumber);
}
void report_mthree_result(std::string_view levelId, uint32_t mastering, uint32_t balance, uint32_t seed,
                          bool result, uint32_t progress, uint32_t turnsCount, uint32_t time,
                          uint32_t boosters, uint32_t grind) {
    LIBRARY(report_mthree_result)
    (levelId, mastering, balance, seed, result, progress, turnsCount, time, boosters, grind);
}
void report_text_read(std::string_view textId, std::string_view locale, uint32_t size, uint32_t time) {
    LIBRARY(report_text_read)(textId, locale, size, time);
}
void report_inapp_purchase(std::string_view productId, std::string_view typeId, std::string_view purchaseId,
                           std::string_view playerId) {
    LIBRARY(report_inapp_purchase)(productId, typeId, purchaseId, playerId);
}
void report_inapp_subscription(std::string_view productId, std::string_view purchaseId, bool isNew) {
    LIBRARY(report_inapp_subscription)(productId, purchaseId, isNew);
}
void report_download_prompt(std::string_view requestId, uint32_t size) {
    LIBRARY(report_download_prompt)(requestId, size);
}
void report_download_action(std::string_view requestId, uint32_t size, std::string_view actionId) {
    LIBRARY(report_download_action)(requestId, size, actionId);
}
void report_download_start(std::string_view requestId, uint32_t size, std::string_view actionId) {
    LIBRARY(report_download_start)(requestId, size, actionId);
}
void report_download_complete(std::string_view requestId, uint32_t size, uint32_t time) {
    LIBRARY(report_download_complete)(requestId, size, time);
}
void report_tle_level(uint32_t level) { LIBRARY(report_tle_level)(level); }
void report_input_type_event(std::string_view typeId) { LIBRARY(report_input_type_event)(typeId); }
void report_condition(std::string_view parameterId, uint32_t threshold) {
    LIBRARY(report_condition)(parameterId, threshold);
}
void report_window_event(std::string_view typeId, std::string_view windowId, std::string_view assetId,
                         std::string_view productId, uint32_t time, std::string_view contentId,
                         std::string_view placementId) {
    LIBRARY(report_window_event)(typeId, windowId, assetId, productId, time, contentId, placementId);
}
void report_state(bool philosophersStone) { LIBRARY(report_state)(philosophersStone); }
void report_ad_begin(std::string_view adId, std::string_view adNetworkId, std::string_view typeId,
                     std::string_view placementId) {
    LIBRARY(report_ad_begin)(adId, adNetworkId, typeId, placementId);
}
void report_ad_end(std::string_view adId, uint32_t duration, std::string_view resourceId, uint32_t amount) {
    LIBRARY(report_ad_end)(adId, duration, resourceId, amount);
}
void report_locale_change(std::string_view prevLocaleId, std::string_view localeId) {
    LIBRARY(report_locale_change)(prevLocaleId, localeId);
}
void report_tutorial_step(std::string_view typeId, std::string_view stepId, uint32_t stepNumber) {
    LIBRARY(report_tutorial_step)(typeId, stepId, stepNumber);
}

}  // namespace zevro
