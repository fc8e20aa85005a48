// The daily lottery: nine cells, a reward behind each. The player excludes two cells, then opens others. What
// comes out is settled when the board is dealt: the n-th opened cell pays the n-th reward of the draw order.
#pragma once

#include <array>
#include <optional>
#include <vector>

namespace GameCoreData {

inline constexpr int kLotteryCells = 9;

struct t_reslotterydata_reward {
    int id = 0, count = 0;
    int chance = 0;  // weight in the draw order
};

struct t_reslotterydata_list {
    int id = 0, count = 0;
    int chance = 0;  // weight in the choice of the day's list
    std::vector<t_reslotterydata_reward> reward;

    const t_reslotterydata_reward* GetReward(int position) const;  // of the draw order, from 0
};

struct t_reslotterydata {
    std::vector<t_reslotterydata_list> list;
    int price_reset = 0;
    std::array<int, 16> price_open{};  // crystals for the first, second... paid opening

    const t_reslotterydata_list* GetListByID(int id) const;
};
inline std::optional<t_reslotterydata> LotteryData;
void LoadXmlLottery();
const t_reslotterydata& LotteryGet();

// The board.
inline int LotteryLastDate = 0;                 // day number of the last daily board, 0: never
inline int LotteryFreeStepsCnt = 1;             // openings left for free, ...
inline int LotteryAdsStepsCnt = 1;              // ... for an advert
inline int LotteryPaidStepsCnt = 0;             // and made for crystals
inline int LotteryState = 0;                    // 0: cells are being excluded, 1: cells are being opened
inline std::array<int, 2> LotteryExcludedID{};  // cells 1 to 9, 0: not chosen yet
inline int LotteryListID = 0;
inline std::vector<int> LotteryReMap;          // the reward that each cell shows
inline std::vector<int> LotteryRewardInOrder;  // the rewards as they will come out
inline std::vector<int> LotteryOpenID;         // cells opened, in order

void LotteryLogin();   // deals a new board on a new day
void LotteryReset();   // deals a new board
void LotteryStart();   // once two cells are excluded
void LotteryRepair();  // deals anew if a board from a file can't be played

}  // namespace GameCoreData
