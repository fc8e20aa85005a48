// Passes on paid purchases that the player has not received yet. The store lists them; the map credits them.
// Without a map they are kept until it is loaded.
#pragma once

#include <set>
#include <string>

#include "game/platform/bindings/store.h"

class Purchases : public zevro::IStoreHandler {
public:
    void OnRequestFinished(zevro::RequestID requestID) override;
    void HandOver();  // every purchase that the store lists now

private:
    static void HandOver(const zevro::TPurchaseDetails& purchase);

    std::set<std::string> orders_;  // all orders listed in this run
};
