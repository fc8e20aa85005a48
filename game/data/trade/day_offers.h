// Two events that return after a day: the marketing mini-game (MMG) and the auction AR1.
#pragma once

#include <optional>
#include <vector>

#include "game/data/items/item_lists.h"

namespace GameCoreData {

inline double MMGLastStartTime = 0;  // game clock, 0: never
void MMGStart();
bool MMGIfCanBeStarted();
double MMGGetRemainTime();  // seconds

inline std::optional<std::vector<t_invitem>> XMLGeneralMMGData;
void LoadXmlGeneralMMGData();
const std::vector<t_invitem>& XmlGeneralMMGDataFetch();  // the rewards of a win, of which one is paid

inline double AR1LastStartTime = 0;
inline int AuctionR1Stage = 0;  // 0: not begun, then 1 and 2
double AR1GetRemainTime();

}  // namespace GameCoreData
