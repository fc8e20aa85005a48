// The store, where real money buys. A purchase is owned from its payment until the game says that it gave out
// the goods; as long as it is owned, the store lists it, also after a restart.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/platform/bindings/answers.h"

namespace zevro {

struct TProductDetails {
    std::string ProductID;  // empty: the store doesn't know the product
    std::string Price;      // as the player reads it; empty while the store doesn't know it yet
    std::string Title, Description;
    uint32_t Cost = 0;  // in cents
    uint32_t Reward = 0;
    std::string CurrencyCode;
};
TProductDetails GetProductDetails(std::string_view productID);  // what is known now
void GetProductDetailsAsync(std::string_view productID, WhenAnswered<TProductDetails> done);
inline Awaited<TProductDetails> GetProductDetailsAsync(std::string_view productID) {
    return Awaited<TProductDetails>([&](auto done) { GetProductDetailsAsync(productID, done); });
}

struct TStoreDetails {
    std::string AppLink, Title;
};
TStoreDetails GetStoreDetails();
void GetStoreDetailsAsync(WhenAnswered<TStoreDetails> done);
inline Awaited<TStoreDetails> GetStoreDetailsAsync() {
    return Awaited<TStoreDetails>([](auto done) { GetStoreDetailsAsync(done); });
}

using RequestID = uintptr_t;  // 0: none
RequestID RequestPurchase(std::string_view productID);
RequestID RequestRestorePurchases();               // what was bought on other devices, too
void ConsumePurchase(std::string_view productID);  // its goods are given out, and saved

struct TPurchaseDetails {
    std::string ProductID, Token, OrderID, PurchaseID;
};
// Every purchase that is owned now, within the call. False: there is no store that could be asked.
using PurchaseListener = std::function<void(const TPurchaseDetails&)>;
bool EnumPurchases(PurchaseListener each);

class IStoreHandler {
public:
    virtual ~IStoreHandler() = default;
    virtual void OnRequestFinished(RequestID requestID) = 0;  // paid or not: the list of purchases tells
};
void DispatchStoreEvents(IStoreHandler& pStoreHandler);  // calls it for all that happened since

}  // namespace zevro
