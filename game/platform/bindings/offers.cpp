#include "game/platform/bindings/offers.h"

#include <utility>

#include "game/platform/bindings/library.h"
#include "platformlib/zevro.h"

namespace zevro {

namespace {

std::vector<std::string> nobody_shows;  // placements requested without the library

void GetSettings(void* handler, zevro_TOfferDisplaySettings* settings) {
    TOfferDisplaySettings chosen{settings->SoundVolume};
    static_cast<IOfferEventHandler*>(handler)->GetOfferDisplaySettings(chosen);
    settings->SoundVolume = chosen.SoundVolume;
}

void HandleEvent(void* handler, const zevro_TOfferEvent* event) {
    static_cast<IOfferEventHandler*>(handler)->HandleOfferEvent(
        {event->Type, CopiedOrEmpty(event->PlacementID), event->HasSound != 0,
         CopiedOrEmpty(event->ContentTypes), CopiedOrEmpty(event->Action), CopiedOrEmpty(event->Category),
         CopiedOrEmpty(event->AssetID), CopiedOrEmpty(event->ContentID)});
}

}  // namespace

void ShowOffer(std::string_view offerID) {
    const auto& entry = LIBRARY(zevro_ShowOffer);
    entry(offerID);
    if (!entry) nobody_shows.emplace_back(offerID);
}

void DispatchOfferEvents(IOfferEventHandler& pOfferHandler) {
    for (const std::string& placement : std::exchange(nobody_shows, {})) {
        TOfferEvent none;
        none.Type = TOfferEvent::ON_NO_ENTRY;
        none.PlacementID = placement;
        pOfferHandler.HandleOfferEvent(none);
    }
    LIBRARY(zevro_DispatchOfferEvents)(&pOfferHandler, GetSettings, HandleEvent);
}

}  // namespace zevro
