#include "game/data/daily/adverts.h"

#include <algorithm>

#include "game/data/player/map_progress.h"
#include "game/data/services.h"

namespace {

constexpr int kADay = 4;
constexpr double AdsDelayTable[] = {1800, 1800, 1200, 720, 0};  // seconds, by the number left today

}  // namespace

double GameCoreData::AdsGetTimeUntilAvailable() {
    MapProgress& map = map_progress;
    const int today = SystemGetCurrentDay();
    if (map.AdsLastDayUsed < today) {
        map.AdsLastTimeUsed = 0;
        map.AdsLastDayUsed = today;
        map.AdsCurDayAvailableCount = kADay;
        return 0;
    }
    const double now = GetSysCurTime();
    if (map.AdsCurDayAvailableCount == 0) return std::max<double>((today + 1.0) * kSecondsPerDay - now, 0);
    const double pause = AdsDelayTable[map.AdsCurDayAvailableCount];
    return std::clamp(map.AdsLastTimeUsed + pause - now, 0.0, pause);  // the clock may have been set back
}

void GameCoreData::AdsWasUsed() {
    if (map_progress.AdsCurDayAvailableCount == 0) return;
    map_progress.AdsCurDayAvailableCount--;
    map_progress.AdsLastTimeUsed = GetSysCurTime();
}
