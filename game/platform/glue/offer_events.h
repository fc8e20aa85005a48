// Handles events of the platform's offers: lets the start continue after the first one, mutes the map's music
// while one is open, and gives accepted offers to the map.
#pragma once

#include "game/platform/bindings/offers.h"

class OfferEvents : public zevro::IOfferEventHandler {
public:
    void GetOfferDisplaySettings(zevro::TOfferDisplaySettings& _settings) override;
    void HandleOfferEvent(const zevro::TOfferEvent& _event) override;

private:
    static void Opened(const zevro::TOfferEvent& event);
    static void Closed(const zevro::TOfferEvent& event);
    static void Missed(const zevro::TOfferEvent& event);  // the offer failed, or there is none
};
