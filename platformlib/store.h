// A store without a till: every product of its catalogue is sold at once, and belongs to the player until the
// game has given out what it contains.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "platformlib/zevro.h"

class Store {
public:
    explicit Store(std::filesystem::path file);

    static const zevro_TProductDetails* Find(const std::string& product);

    zevro_Request Buy(const std::string& product);
    zevro_Request Restore();
    void Consume(const std::string& product);

    struct Purchase {
        std::string product, token, order, id;
    };
    const std::vector<Purchase>& Owned() const { return owned_; }
    bool Owns(const std::string& product) const;

    std::vector<zevro_Request> finished;  // and not yet told

private:
    bool Save(const std::vector<Purchase>& purchases) const;

    const std::filesystem::path file_;
    std::vector<Purchase> owned_;
    zevro_Request last_request_ = 0;
};
