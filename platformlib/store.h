// A store without a till: every product of its catalogue is sold at once, and belongs to the player until the
// game has given out what it contains. Not everything goes so well in life: a line "purchase", a product and
// one of these words in the settings lets one see how the game takes it.
//
//     cancelled     the player thinks better of it
//     delayed 20    the payment takes so many seconds, whether the game runs or not
//     repeated      the store tells of it once more after the goods were given out
//     refunded      the money goes back before anybody hears of it
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "platformlib/zevro.h"

class Store {
public:
    explicit Store(std::filesystem::path file);

    static const zevro_TProductDetails* Find(const std::string& product);

    zevro_Request Buy(const std::string& product, const std::string& how = "");
    zevro_Request Restore();
    void Consume(const std::string& product);
    void Step();  // payments may have arrived

    struct Purchase {
        std::string product, token, order, id;
        int64_t due = 0;        // when it will be paid; 0: it is
        bool repeated = false;  // its goods will be asked for again
    };
    std::vector<Purchase> Owned() const;  // and paid
    bool Owns(const std::string& product) const;

    std::vector<zevro_Request> finished;  // and not yet told

private:
    bool Save(const std::vector<Purchase>& purchases) const;

    const std::filesystem::path file_;
    std::vector<Purchase> owned_;
    zevro_Request last_request_ = 0;
};
