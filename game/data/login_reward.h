// The daily login reward: one prize a day. Five days make a prize part, five parts the whole cycle.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "game/data/item_lists.h"

namespace GameCoreData {

struct t_resloginrewarddata {
    std::vector<t_invitem> reward_item;
};
inline std::optional<std::map<int, t_resloginrewarddata>> lstLoginRewardData;  // by day of the whole cycle
void LoadXmlLoginReward();
// The fifth day of a part is also day 0 of the next one. None: nullptr.
const t_resloginrewarddata* LoginRewardGet(int part_id, int day_id);

inline int LoginRewardLastDate = 0;   // the day number of the last prize, 0: never
inline int LoginRewardDay = 0;        // prizes taken in this part
inline int LoginRewardPrizePart = 0;  // parts completed; 5 is the end of the cycle
inline bool LoginRewardOnceShown = false;
inline bool LoginRewardFirstScheduled = false;

void LoginRewardTake();  // moves on; the caller hands out the prize that is then current
bool LoginRewardIfOneStepBeforeFinalPart();
int LoginRewardGetDifference();  // days since the last prize; 1 continues the row, 2 breaks it
void LoginRewardSetDifference(int days);
void LoginRewardRestore();    // as if today's prize had been taken
void LoginRewardReset();      // the part begins again
void LoginRewardHardReset();  // the cycle begins again, tomorrow

inline int LoginRewardGetPrizePart() { return LoginRewardPrizePart; }
inline void LoginRewardPrizePartSet(int parts) { LoginRewardPrizePart = parts; }
inline int LoginRewardGetDay() { return LoginRewardDay; }
inline void LoginRewardSetDays(int days) { LoginRewardDay = days; }
inline int LoginRewardLastDateGet() { return LoginRewardLastDate; }

}  // namespace GameCoreData
