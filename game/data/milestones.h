// What the player has been shown or told once, and how much they have played. The levels, windows and
// tutorials that show it write it here; it is saved with the progress.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "game/data/item_lists.h"

namespace GameCoreData {

inline bool ho_timeover_tutorial_shown = false;
inline int m3_stepover_tutorial_shown = 0;  // stages 0 to 4
inline int tutorial_seq_number = 1;
inline bool NoEnergyShownFirstTime = false;
inline bool WndAlreadyPlayedGameScheduled = true;  // still due in this run; not saved
inline bool WndAlreadyPlayedGameDontShow = false;
inline std::vector<int> lstNewsRead;
inline std::array<std::vector<t_ho_inv_item>, 7> FlagReward;  // by faction; nothing fills it any more

// The last match-3 level that was drawn by chance, and how many were.
inline int m3_random_generated_level_id = 0;
inline int m3_random_generated_level_cnt = 0;

// Plays and wins of all time.
inline int LogTotalGrindCount = 0;
inline int LogTotalGrindWinsCount = 0;
inline int LogTotalM3Count = 0;
inline int LogTotalM3WinsCount = 0;
inline double LogTotalTimeInGame = 0;  // seconds

// The number of the current play, over all kinds of levels and of match-3 alone.
inline uint32_t GameQuantumAnyCounter = 1;
inline uint32_t GameQuantumM3Counter = 1;

}  // namespace GameCoreData
