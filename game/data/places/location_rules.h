// The numbers that balance the locations, in tables of their own so that they can be tuned separately: costs
// and rewards by pass, weights of the game modes, prices of unlocking, effects of anomalies.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/places/game_modes.h"
#include "game/data/places/locations.h"

namespace GameCoreData {

// Writes costs, rewards and counts into the passes of the loaded locations. Rows for faction locations depend
// on the order in which the player unlocked them, so call it again when that order changes.
void LoadXmlHODataParams();

// The weight of each game mode for a location's next play, by pass, player's level, and day or night.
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
inline std::optional<std::vector<int>> lstHOFactionBadges;  // for a faction's first, second... location
void LoadXmlHOUnlock();
const t_xmlhounlock_level* GetXmlHOUnlockLevel(int location_id);
int GetXmlHOFactionBadgesByOrder(int order);  // from 0; 9999 when there is no further location

// The additional cost and rewards of a play with an anomaly.
struct t_xmlanomaly_effect {
    std::string ID;  // "CrazyTimer", "LetterDisappearance"...
    int Energy = 0, Exp = 0, Gold = 0;
};
inline std::optional<std::vector<t_xmlanomaly_effect>> lstHOAnomalyEffect;
void LoadXmlAnomalyEffect();
int GetXmlAnomalyEffect(std::string_view anomaly, int item_id);

// Additional drops, by regime code.
inline std::optional<std::map<int, std::vector<t_resfallitem>>> dicHOAdditionalReward;
void LoadHOAdditionalReward();
const std::vector<t_resfallitem>* GetXmlHOAdditionalRewardGet(int regime_code);

}  // namespace GameCoreData
