// The numbers that balance the locations, each in a table of its own so that they can be tuned without
// touching the scenes: costs and rewards by pass, the weights of the game modes, prices of unlocking, what
// anomalies add.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/game_modes.h"
#include "game/data/locations.h"

namespace GameCoreData {

// Writes costs, rewards and counts into the passes of the loaded locations. Which rows reach the locations of
// the factions depends on the order in which the player unlocked them, so it runs again whenever that has
// changed.
void LoadXmlHODataParams();

// How likely a location offers a game mode next, by its pass, the player's level and the half of the day.
struct t_xmlhomasterylevel {
    bool is_night = false;
    int player_level = 0;  // from this level on
    static constexpr int kPasses = 24;
    std::array<int, kPasses> ModeProbability{};  // by pass
};
inline std::optional<std::map<HOGameMode, std::vector<t_xmlhomasterylevel>>> GameMode2MasteryLevelList;
void LoadXmlHOMasteryModes();
int HOGameModeGetProbability(HOGameMode mode, int pass);

struct t_xmlhounlock_level {
    int loc_id = 0, player_level = 0;
    int early_unlock_crystals = 0, unlock_gold = 0, mosaic_cost = 0;
};
inline std::optional<std::vector<t_xmlhounlock_level>> lstHOUnlockLevel;
inline std::optional<std::vector<int>> lstHOFactionBadges;  // for the first, second... location of a faction
void LoadXmlHOUnlock();
const t_xmlhounlock_level* GetXmlHOUnlockLevel(int location_id);
int GetXmlHOFactionBadgesByOrder(int order);  // from 0; 9999 when there is no further location

// What a play with an anomaly costs and pays on top.
struct t_xmlanomaly_effect {
    std::string ID;  // "CrazyTimer", "LetterDisappearance"...
    int Energy = 0, Exp = 0, Gold = 0;
};
inline std::optional<std::vector<t_xmlanomaly_effect>> lstHOAnomalyEffect;
void LoadXmlAnomalyEffect();
int GetXmlAnomalyEffect(std::string_view anomaly, int item_id);

// Further drops, by regime code.
inline std::optional<std::map<int, std::vector<t_resfallitem>>> dicHOAdditionalReward;
void LoadHOAdditionalReward();
const std::vector<t_resfallitem>* GetXmlHOAdditionalRewardGet(int regime_code);

}  // namespace GameCoreData
