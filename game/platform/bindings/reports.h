// Events that the game reports to the platform's analytics, one function for each kind. Events with arguments
// of their own: game/data/report_event.h.
#pragma once

#include <cstdint>
#include <string_view>

namespace zevro {

void report_sys(std::string_view url);
void report_unlock_full();
void report_achievement(std::string_view achievementId);
void report_ver(std::string_view versionId);
void report_quest_receive(std::string_view questId);
void report_quest_complete(std::string_view questId);
void report_quest_cancel(std::string_view questId);
void report_mission_start(std::string_view missionId);
void report_mission_end(std::string_view missionId, bool success, std::string_view outcomeId);
void report_inc_level(uint32_t level);
void report_game_quantum_begin(std::string_view challengeAxisId, uint32_t quantum, uint32_t grind);
void report_game_quantum_prolongation(std::string_view challengeAxisId, uint32_t quantum, uint32_t grind,
                                      std::string_view reasonId);
void report_game_quantum_end(std::string_view challengeAxisId, uint32_t quantum, uint32_t grind, bool success,
                             uint32_t duration, std::string_view outcomeId, uint32_t progress,
                             uint32_t progressMax);
void report_social_action(std::string_view serviceId, std::string_view actionId);
void report_resource_change(std::string_view resourceId, uint32_t amount, uint32_t amountSpent,
                            uint32_t amountEarned, uint32_t amountBought, uint32_t amountReceived);
void report_resource_change_ex(std::string_view typeId, std::string_view resourceId, uint32_t amount,
                               int32_t amountChanged, std::string_view actionId, std::string_view channelId,
                               std::string_view sourceId, uint32_t grind, std::string_view purchaseId);
void report_item_buy_for_money(std::string_view itemId, uint32_t itemsBought, uint32_t centsSpent);
void report_item_buy_for_resource(std::string_view itemId, uint32_t itemsBought, std::string_view resourceId,
                                  uint32_t amountSpent);
void report_item_receive_as_gift(std::string_view itemId, uint32_t itemsReceived);
void report_item_consume(std::string_view itemId, uint32_t itemsSpent, std::string_view challengeAxisId,
                         uint32_t quantum);
void report_item_consume_ext(std::string_view itemId, uint32_t itemsSpent, std::string_view challengeAxisId,
                             uint32_t quantum);
void report_item_earn(std::string_view itemId, uint32_t itemsEarned);
void report_fb_post(std::string_view senderId, std::string_view resultId);
void report_fb_invite(std::string_view senderId, std::string_view resultId, uint32_t friends);
void report_mode_tick(std::string_view modeId);
void report_custom_event(std::string_view message);
void report_ab_test(std::string_view testId, uint32_t groupNumber);
void report_mthree_result(std::string_view levelId, uint32_t mastering, uint32_t balance, uint32_t seed,
                          bool result, uint32_t progress, uint32_t turnsCount, uint32_t time,
                          uint32_t boosters, uint32_t grind);
void report_text_read(std::string_view textId, std::string_view locale, uint32_t size, uint32_t time);
void report_inapp_purchase(std::string_view productId, std::string_view typeId, std::string_view purchaseId,
                           std::string_view playerId);
void report_inapp_subscription(std::string_view productId, std::string_view purchaseId, bool isNew);
void report_download_prompt(std::string_view requestId, uint32_t size);
void report_download_action(std::string_view requestId, uint32_t size, std::string_view actionId);
void report_download_start(std::string_view requestId, uint32_t size, std::string_view actionId);
void report_download_complete(std::string_view requestId, uint32_t size, uint32_t time);
void report_tle_level(uint32_t level);
void report_input_type_event(std::string_view typeId);
void report_condition(std::string_view parameterId, uint32_t threshold);
void report_window_event(std::string_view typeId, std::string_view windowId, std::string_view assetId,
                         std::string_view productId, uint32_t time, std::string_view contentId,
                         std::string_view placementId);
void report_state(bool philosophersStone);
void report_ad_begin(std::string_view adId, std::string_view adNetworkId, std::string_view typeId,
                     std::string_view placementId);
void report_ad_end(std::string_view adId, uint32_t duration, std::string_view resourceId, uint32_t amount);
void report_locale_change(std::string_view prevLocaleId, std::string_view localeId);
void report_tutorial_step(std::string_view typeId, std::string_view stepId, uint32_t stepNumber);

}  // namespace zevro
