// The frame around the map: its counters, bars, badges and buttons. It sees for itself what the player holds;
// others call UpdateHUD when anything else that it shows has changed (the name, a place), and UpdateWidgets
// when the screen or the objects in it have. The marks of the map's
// places follow: location_marks.h. Whether it is seen at all is kept by map_and_hud.h.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/template/forms.h"
#include "game/map/feature.h"

class MapHud : public MapFeature {
public:
    using MapFeature::MapFeature;

    void UpdateHUD();
    void HUDBtnUpdateCounters();  // the badges alone
    void UpdateWidgets();

    void MapHudShow(bool force);  // not while a window is open, unless forced
    void MapHudHide();
    void MapHudTrailerShow();  // the bands of a film
    void MapHudTrailerHide();

    FormObject Widget(std::string_view path) const;  // "HUD_TOP/HUD_ENERGY/text"
    FormObject TrailerBand(std::string_view path) const;
    // The same of one orientation, 0 landscape and 1 portrait.
    Object Widget(int oid, std::string_view path) const;
    Object TrailerBand(int oid, std::string_view path) const;  // "HUD_BOTTOM/back"

    // An item that arrives is counted up for a second, from what was held before.
    void Animate(int item_id, int count_before);
    int GetItemAnimatedCount(int item_id) const;  // what to show of it now

    bool LocationBarsVisible = true;  // the names of the places
    bool friend_mode = false;         // a friend's town is visited
    int dravomsg_count = 0;           // unread messages of the social hub
    int TouchTrailerSkipCounter = 0;  // taps on the lower band of a film

    void StepCounters();
    void StepJournalBadge();

private:
    void ShowTrailerBands(bool shown);
    void ShowCounters(int oid) const;
    void PlaceBands(int oid) const;
    void PlaceButtons(int oid) const;
    std::string GetPlayerNameWithDots(int oid) const;

    struct Counting {
        int from = 0;
        double since = 0;
    };
    std::map<int, Counting> counting_;  // by item id
    uint32_t shown_revision_ = 0;       // of the inventory
    float next_pen_in_ = 2;             // seconds
};
