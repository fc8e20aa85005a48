#include "game/save/older_clock.h"

#include <vector>

#include "game/data/daily/login_reward.h"
#include "game/data/daily/lottery.h"
#include "game/data/items/time_bonus.h"
#include "game/data/places/passes.h"
#include "game/data/player/map_progress.h"
#include "game/data/services.h"
#include "game/data/story/map_characters.h"
#include "game/data/trade/day_offers.h"

namespace GameCoreData {

void ReturnToDeviceClock(double ahead) {
    MapProgress& map = map_progress;
    const double now = GetSysCurTime();
    if (ahead <= 0 || map.LastSystemTimeValue <= now) return;  // the device's date is right again

    std::vector<double*> times = {&map.LastSystemTimeValue, &MMGLastStartTime, &AR1LastStartTime};
    for (t_time_bonus_data& bonus : lstTimeBonus) times.push_back(&bonus.time_start);
    for (t_hunt_kind_data& hunt : map.HuntKind) times.push_back(&hunt.time_last_reward);
    for (double& beaten : map.NightMonster2LastSuccessTieTime) times.push_back(&beaten);
    for (double& taken : map.BtnFlagLastClickTime) times.push_back(&taken);
    std::vector<int*> days = {&LoginRewardLastDate,        &LotteryLastDate,        &HOKindChangeFreeLastDay,
                              &map.EntityLastDayRespawned, &map.BreachLastSpawnDay, &map.TempLastStartDay};
    for (auto& [character, stage] : lstMapCharStage) {
        times.push_back(&stage.last_time_helped);
        days.push_back(&stage.last_day_helped);
    }

    const int days_ahead = static_cast<int>((now + ahead) / kSecondsPerDay) - SystemGetCurrentDay();
    for (double* time : times) *time -= *time > 0 ? ahead : 0;  // 0: never
    for (int* day : days) *day -= *day > 0 ? days_ahead : 0;
}

}  // namespace GameCoreData
