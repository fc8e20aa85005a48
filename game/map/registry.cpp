#include "game/map/registry.h"

#include <algorithm>
#include <array>

#include "engine/base/lookup.h"
#include "engine/base/time.h"
#include "game/data/asks.h"
#include "game/data/map_progress.h"
#include "game/data/services.h"
#include "game/map/arrows.h"
#include "game/map/director.h"
#include "game/map/hud.h"
#include "game/map/map_zoom.h"
#include "game/map/night.h"
#include "game/map/rewards.h"
#include "game/map/tasks.h"
#include "game/map/trailers.h"

namespace {

constexpr float kBetweenWindows = 0.6f;  // seconds
constexpr std::string_view kTutorial = "Windows::WndTutorial";

// These make room at once: what follows them is part of them.
bool LeavesAtOnce(std::string_view name) {
    static constexpr std::array<std::string_view, 8> kNames = {
        "Map::HO",           "Map::M3",    "Map::Trailer", "Map::MGFishing",
        "Map::MGMatchPairs", "Map::MGTie", "Map::MGUntie", kTutorial};
    return Contains(kNames, name) || name.find("ZevroOffer::") != name.npos;
}

}  // namespace

void MapRegistry::MapSubwndOpen(std::string_view wnd_name, bool hide_map_hud) {
    MapSubwndOpenLo(wnd_name);
    if (hide_map_hud) map.hud.MapHudHide();
    map.arrows.MapArrowHide();  // the player has found his way, or another one
}

void MapRegistry::MapSubwndOpenLo(std::string_view wnd_name) {
    DicMapSubwndClose.erase(std::string(wnd_name));
    MapItemsPaused.emplace(wnd_name);
}

void MapRegistry::MapSubwndClose(std::string_view wnd_name, bool show_map_hud) {
    const auto open = MapItemsPaused.find(wnd_name);
    if (open == MapItemsPaused.end()) return;
    if (LeavesAtOnce(wnd_name)) {
        MapItemsPaused.erase(open);
    } else if (DicMapSubwndClose.emplace(wnd_name, show_map_hud).second) {
        DicMapSubwndCloseTime = kBetweenWindows;
    }
}

void MapRegistry::StepClosing() {
    if (DicMapSubwndClose.empty()) return;
    DicMapSubwndCloseTime -= Time::Frame();
    if (DicMapSubwndCloseTime > 0) return;
    DicMapSubwndCloseTime = kBetweenWindows;
    const auto [name, show_map_hud] = *DicMapSubwndClose.begin();
    DicMapSubwndClose.erase(DicMapSubwndClose.begin());
    MapItemsPaused.erase(name);
    if (show_map_hud && !MapSubwndIsWindowOpen()) map.hud.MapHudShow(false);
}

// ---- Questions

bool MapRegistry::IsCovered() const {
    return GameCoreData::bMoreGamesMaximized || GameCoreData::bQORNMaximized ||
           map.night.Day2NightIsInTransition();
}

bool MapRegistry::MapSubwndIsPaused() const { return IsCovered() || !MapItemsPaused.empty(); }

bool MapRegistry::MapSubwndIsPausedSoft() const {
    return IsCovered() || MapItemsPaused.size() > DicMapSubwndClose.size();
}

bool MapRegistry::MapSubwndIsPausedExcept(std::string_view wname) const {
    return IsCovered() || MapItemsPaused.size() > (MapSubwndIsOpen(wname) ? 1 : 0);
}

bool MapRegistry::MapSubwndIsOpen(std::string_view wnd_name) const {
    return MapItemsPaused.contains(wnd_name);
}

bool MapRegistry::MapSubwndIsOpenSoft(std::string_view wnd_name) const {
    return MapSubwndIsOpen(wnd_name) && !DicMapSubwndClose.contains(wnd_name);
}

bool MapRegistry::MapSubwndIsWindowOpen() const {
    return std::ranges::any_of(MapItemsPaused, [](const std::string& name) {
        return name.find("Windows::") != name.npos && name != kTutorial;
    });
}

std::string MapRegistry::MapSubwndIsPausedGetReason() const {
    std::string names;
    for (const std::string& name : MapItemsPaused) names += name;
    return names;
}

bool MapRegistry::CanNewWindowBeOpened(int flags) const {
    const GameCoreData::MapProgress& progress = GameCoreData::map_progress;
    const auto holds = [flags](int condition, bool is_true) { return (flags & condition) && is_true; };
    return GameCoreData::HOLevelID() == 0 && !holds(CNWBO_SUBWNDISPAUSED, MapSubwndIsPaused()) &&
           !holds(CNWBO_FLYINGPRESENT, map.rewards.MapFlyingItemIfPresent()) &&
           !holds(CNWBO_TASKACCOMPLISH,
                  map.tasks.TaskAccomplishDelayedGetIndex() >= 0 || map.tasks.IsRewardDue()) &&
           !holds(CNWBO_TASKADD, !map.tasks.TaskAddDelayedIsEmpty()) &&
           !holds(CNWBO_TASKFAILURE, !progress.lstTaskFailureDelayed.empty()) &&
           !holds(CNWBO_LEVELUP, progress.bScheduleWndLevelUp) &&
           !holds(CNWBO_AUCTION, !map.director.NextAuctionList.empty()) &&
           !holds(CNWBO_TRAILER, map.trailers.TrailerIsPlaying(true));
}
