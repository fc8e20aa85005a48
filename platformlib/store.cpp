#include "platformlib/store.h"

#include <algorithm>
#include <utility>

#include "platformlib/service.h"

namespace {

constexpr zevro_TProductDetails Product(const char* id, const char* title, const char* price,
                                        uint32_t cents) {
    return {id, price, title, "", cents, 0, "USD"};
}

constexpr zevro_TProductDetails kCatalogue[] = {
    Product("com.dravx.ulvo.android.starterpack", "Starter pack", "$0.99", 99),
    Product("com.dravx.ulvo.android.4000gold", "4,000 gold", "$1.99", 199),
    Product("com.dravx.ulvo.android.11000gold", "11,000 gold", "$4.99", 499),
    Product("com.dravx.ulvo.android.22500gold", "22,500 gold", "$9.99", 999),
    Product("com.dravx.ulvo.android.47000gold", "47,000 gold", "$19.99", 1999),
    Product("com.dravx.ulvo.android.120000gold", "120,000 gold", "$49.99", 4999),
    Product("com.dravx.ulvo.android.245000gold", "245,000 gold", "$99.99", 9999),
    Product("com.dravx.ulvo.android.15crystal", "15 crystals", "$1.99", 199),
    Product("com.dravx.ulvo.android.40crystal", "40 crystals", "$4.99", 499),
    Product("com.dravx.ulvo.android.90crystal", "90 crystals", "$9.99", 999),
    Product("com.dravx.ulvo.android.200crystal", "200 crystals", "$19.99", 1999),
    Product("com.dravx.ulvo.android.550crystal", "550 crystals", "$49.99", 4999),
    Product("com.dravx.ulvo.android.1200crystal", "1,200 crystals", "$99.99", 9999),
};
constexpr zevro_TProductDetails kUnknown{};
constexpr zevro_TStoreDetails kStore = {"", "Local store"};

}  // namespace

Store::Store(std::filesystem::path file) : file_(std::move(file)) {
    for (const Row& row : ReadTable(file_)) {
        if (row.size() == 4) owned_.push_back({row[0], row[1], row[2], row[3]});
    }
    // Paid, but the game was ended before it knew: it hears of it now.
    if (!owned_.empty()) Restore();
}

const zevro_TProductDetails* Store::Find(const std::string& product) {
    const auto found = std::find_if(std::begin(kCatalogue), std::end(kCatalogue),
                                    [&](const auto& each) { return each.ProductID == product; });
    return found == std::end(kCatalogue) ? &kUnknown : found;
}

// The purchase is on disk before anybody hears of it. What is owned already is not paid for twice.
zevro_Request Store::Buy(const std::string& product) {
    if (Find(product)->ProductID && !Owns(product)) {
        auto purchases = owned_;
        purchases.push_back({product, NewId(), NewId(), NewId()});
        if (Save(purchases)) owned_ = std::move(purchases);
    }
    return Restore();
}

zevro_Request Store::Restore() {
    finished.push_back(++last_request_);
    return last_request_;
}

// Given out is given out, even if the disk is full: the next change writes it down.
void Store::Consume(const std::string& product) {
    if (std::erase_if(owned_, [&](const Purchase& each) { return each.product == product; })) Save(owned_);
}

bool Store::Owns(const std::string& product) const {
    return std::any_of(owned_.begin(), owned_.end(),
                       [&](const Purchase& each) { return each.product == product; });
}

bool Store::Save(const std::vector<Purchase>& purchases) const {
    if (file_.empty()) return true;
    std::vector<Row> rows;
    for (const Purchase& each : purchases) rows.push_back({each.product, each.token, each.order, each.id});
    return WriteTable(file_, rows);
}

// ---- entries

const zevro_TProductDetails* zevro_GetProductDetails(const char* productID) {
    return Store::Find(Text(productID));
}

void zevro_GetProductDetailsAsync(void* context, const char* productID,
                                  void (*callback)(void* context, zevro_TProductDetails details)) {
    The().Answer(context, callback, *Store::Find(Text(productID)));
}

const zevro_TStoreDetails* zevro_GetStoreDetails() { return &kStore; }

void zevro_GetStoreDetailsAsync(void* context, void (*callback)(void* context, zevro_TStoreDetails details)) {
    The().Answer(context, callback, kStore);
}

zevro_Request zevro_RequestPurchase(const char* productID) {
    return productID ? The().store.Buy(productID) : The().store.Restore();
}

void zevro_ConsumePurchase(const char* productID) { The().store.Consume(Text(productID)); }

void zevro_EnumPurchases(void* context, void (*callback)(void* context, zevro_TPurchaseDetails purchase)) {
    const auto purchases = The().store.Owned();  // a copy: the game consumes while it is told
    for (const auto& [product, token, order, id] : purchases) {
        if (The().store.Owns(product))
            callback(context, {product.c_str(), token.c_str(), order.c_str(), id.c_str()});
    }
}

void zevro_DispatchStoreEvents(void* context,
                               void (*onRequestFinished)(void* context, zevro_Request finished)) {
    The().GiveAnswers();
    for (const zevro_Request request : std::exchange(The().store.finished, {}))
        onRequestFinished(context, request);
}
