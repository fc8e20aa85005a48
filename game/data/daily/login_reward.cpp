#include "game/data/daily/login_reward.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "game/data/services.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

namespace {
constexpr int kDaysInPart = 5, kParts = 5;
}

void LoadXmlLoginReward() {
    lstLoginRewardData.emplace();
    Table("BundleXMLShort/LoginRewardData/loginreward_data").Each("Day", [](Element row) {
        const bool is_new = lstLoginRewardData->try_emplace(XMLReadInt(row, "ID"), NeedItems(row)).second;
        if (!is_new) throw BadRow{row, "ID"};
    });
}

const t_resloginrewarddata* LoginRewardGet(int part_id, int day_id) {
    if (!lstLoginRewardData) LoadXmlLoginReward();
    return Lookup(*lstLoginRewardData, day_id + part_id * kDaysInPart);
}

void LoginRewardTake() {
    LoginRewardLastDate = SystemGetCurrentDay();
    if (++LoginRewardDay < kDaysInPart) return;
    LoginRewardDay = 0;
    ++LoginRewardPrizePart;
}

bool LoginRewardIfOneStepBeforeFinalPart() {
    return LoginRewardDay + 1 >= kDaysInPart && LoginRewardPrizePart + 1 >= kParts;
}

int LoginRewardGetDifference() {
    if (LoginRewardLastDate == 0) return 1;
    return std::max(SystemGetCurrentDay() - LoginRewardLastDate, 0);
}

void LoginRewardSetDifference(int days) { LoginRewardLastDate = SystemGetCurrentDay() - days; }
void LoginRewardRestore() { LoginRewardSetDifference(0); }

void LoginRewardReset() {
    LoginRewardLastDate = 0;
    LoginRewardDay = 0;
}

void LoginRewardHardReset() {
    LoginRewardRestore();
    LoginRewardDay = 0;
    LoginRewardPrizePart = 0;
}

}  // namespace GameCoreData
