#include "game/map/flags.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/data/factions.h"
#include "game/data/inventory.h"
#include "game/data/map_progress.h"
#include "game/data/passes.h"
#include "game/data/services.h"
#include "game/map/map_zoom.h"

using namespace GameCoreData;

namespace {
constexpr int kFlags = 1000;  // a faction's flag is the item of this and its id
}  // namespace

void MapFlags::UpdateWidgets() const {
    for (int faction = 1; faction <= kFactions; faction++) {
        const bool flies = InvGetCount(kFlags + faction) > 0 && !NightMode;
        const bool is_ready = flies && BtnFlagTimeToNextReward(faction) == 0;
        const bool post_stands = map_progress.FlagPostFlags & 1 << faction;
        const std::string post = Text::Cat("ani_factions_flags/map_faction", faction, "_flag_post");
        map.object.Child(post).SetActive(flies || post_stands);
        const Object flag = map.object.Child(Text::Cat("FLAGS/FLAG", faction));
        flag.Child("icon").SetActive(flies && !is_ready);
        flag.Child("icon_ready").SetActive(is_ready);
        flag.Child("CLICK_ZONE").SetActive(flies);
    }
}

double MapFlags::BtnFlagTimeToNextReward(int faction_id) {
    const double paid = map_progress.BtnFlagLastClickTime[static_cast<size_t>(faction_id)];
    const t_resfactionsdata_flagrank* rank = FlagGetRankData(faction_id, FlagRankGet(faction_id));
    return paid == 0 || !rank ? 0 : std::max(paid + rank->time * 3600.0 - GetSysCurTime(), 0.0);
}
