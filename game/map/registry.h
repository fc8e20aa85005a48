// What covers the map: open windows, a running level, a trailer, an offer, a sequence that wants the map to
// hold still. Whatever is registered pauses the map. Windows leave with a delay, one after the other, so that
// two of them never follow each other at once.
//
// Names: "Windows::WndShop", "Map::HO", "Map::Trailer", "ZevroOffer::appOpen", "QORN_Popup_profile", or any
// other text.
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "game/map/feature.h"

// What keeps a window from opening; ask for the sum of those that matter.
enum : int {
    CNWBO_SUBWNDISPAUSED = 1,
    CNWBO_FLYINGPRESENT = 2,
    CNWBO_TASKACCOMPLISH = 4,
    CNWBO_TASKADD = 8,
    CNWBO_TASKFAILURE = 16,
    CNWBO_LEVELUP = 32,
    CNWBO_AUCTION = 64,
    CNWBO_TRAILER = 128,
    CNWBO_ALL = -1
};

class MapRegistry : public MapFeature {
public:
    using MapFeature::MapFeature;

    // ---- Coming and going
    void MapSubwndOpen(std::string_view wnd_name, bool hide_map_hud);
    void MapSubwndOpenLo(std::string_view wnd_name);  // the HUD stays as it is
    void MapSubwndClose(std::string_view wnd_name, bool show_map_hud);

    // ---- Questions. Names that wait to leave count, unless it says "Soft".
    bool MapSubwndIsPaused() const;
    bool MapSubwndIsPausedSoft() const;
    bool MapSubwndIsPausedExcept(std::string_view wname) const;  // this name alone doesn't count
    bool MapSubwndIsOpen(std::string_view wnd_name) const;
    bool MapSubwndIsOpenSoft(std::string_view wnd_name) const;
    bool MapSubwndIsWindowOpen() const;              // the tutorial's pointer is none
    std::string MapSubwndIsPausedGetReason() const;  // for the log

    // The gate: whether none of these conditions holds and no hidden-object level is there.
    bool CanNewWindowBeOpened(int flags) const;

    void StepClosing();  // every frame, also while the map is inactive

private:
    bool IsCovered() const;  // by something that never registers

    std::set<std::string, std::less<>> covering_;
    std::map<std::string, bool, std::less<>> leaving_;  // wait to leave; does the HUD return then?
    float next_leaves_in_ = 0;                          // seconds until the next one leaves
};
