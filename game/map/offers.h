// The map's side of the platform's offers: what the player accepts is paid and given out here.
#pragma once

#include <string_view>

#include "game/map/feature.h"

class MapOffers : public MapFeature {
public:
    using MapFeature::MapFeature;

    // `json_cmd` is the offer; see game/data/offers.h for its kinds.
    void OfferOpen(std::string_view placement_id, std::string_view json_cmd);
    void OfferDismiss(std::string_view placement_id, std::string_view json_cmd);
    void OfferAccept(std::string_view placement_id, std::string_view offer_category,
                     std::string_view json_cmd);

    // The place that the HUD keeps for a deal of the platform, on the canvas; far outside while it has none.
    struct DealIcon {
        Vec2 place{100000, 100000};
        Object icon;
    };
    DealIcon HUDEventDealsIconGetPos(int pos_id);
};
