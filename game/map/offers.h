// What the platform offers: its own screens at named moments of play ("placements"), and deals of the bank.
// What the player accepts is paid and given out here.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/map/feature.h"

class MapOffers : public MapFeature {
public:
    using MapFeature::MapFeature;

    // ---- Their moments
    void SchedulePlacement(std::string_view placement);  // "on_the_table_enter"; there may be no offer for it
    void SchedulePopup(std::string_view name);           // the social hub wants to say something
    void Step();                                         // every frame: shows the next one on the free map

    // ---- What became of one. `json_cmd` is the offer; see game/data/offers.h for its kinds.
    void OfferOpen(std::string_view placement_id, std::string_view json_cmd);
    void OfferDismiss(std::string_view placement_id, std::string_view json_cmd);
    void OfferAccept(std::string_view placement_id, std::string_view offer_category,
                     std::string_view json_cmd);

    // ---- The marketing mini-game. It is played in an offer; once given, it stays.
    bool MarketingGameIfMustBeGiven();  // after every won level: it counts them
    void MarketingGameGive();

private:
    bool ShowPlacement(std::string_view placement);
    bool ShowPopup(std::string_view name);
    bool ShowDeal() const;
    void StartChestDeal() const;
    void EndMarketingGame(std::string_view placement_id, std::string_view result);

    std::vector<std::string> scheduled_, popups_;
    bool was_free_ = false;  // the map was free once
};
