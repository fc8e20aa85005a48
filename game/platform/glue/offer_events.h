// What becomes of the platform's offers: the start waits for the first one, the map's music stops for them,
// and what the player accepts is the map's to give out.
#pragma once

#include "game/platform/bindings/offers.h"

class OfferEvents : public zevro::IOfferEventHandler {
public:
    void GetOfferDisplaySettings(zevro::TOfferDisplaySettings& _settings) override;
    void HandleOfferEvent(const zevro::TOfferEvent& _event) override;

private:
    static void Opened(const zevro::TOfferEvent& event);
    static void Closed(const zevro::TOfferEvent& event);
    static void Missed(const zevro::TOfferEvent& event);  // it failed, or there is none
};
