// Offers: screens of the platform library over the game, each for a named placement ("landing", "appOpen").
// Their events arrive with the next dispatch. Without the library, every placement gets the event "there is
// none".
#pragma once

#include <string>
#include <string_view>

namespace zevro {

struct TOfferEvent {
    enum EType { ON_READY = 1, ON_OPEN, ON_ACTION, ON_DISMISS, ON_CLOSE, ON_FAIL, ON_NO_ENTRY };
    int Type = 0;
    std::string PlacementID;
    bool HasSound = false;  // the game's music is muted for it
    std::string ContentTypes;
    std::string Action;  // what the player accepted, as JSON
    std::string Category, AssetID, ContentID;
};

struct TOfferDisplaySettings {
    float SoundVolume = 1;
};

class IOfferEventHandler {
public:
    virtual ~IOfferEventHandler() = default;
    virtual void GetOfferDisplaySettings(TOfferDisplaySettings& _settings) = 0;
    virtual void HandleOfferEvent(const TOfferEvent& _event) = 0;
};

void ShowOffer(std::string_view offerID);
void DispatchOfferEvents(IOfferEventHandler& pOfferHandler);  // handles all events since the last call

}  // namespace zevro
