// What the player has bought and not yet got. The store lists it; the map gives it out, or takes it up when
// it comes.
#pragma once

#include <set>
#include <string>

#include "game/platform/bindings/store.h"

class Purchases : public zevro::IStoreHandler {
public:
    void OnRequestFinished(zevro::RequestID requestID) override;
    void HandOver();  // all that the store lists now

private:
    static void HandOver(const zevro::TPurchaseDetails& purchase);

    std::set<std::string> orders_;  // listed in this run
};
