// Makes a test fail if the game looked for widgets that no template has.
#include <gtest/gtest.h>

#include "engine/base/lookup.h"
#include "engine/template/forms.h"
#include "tests/driver/driver.h"

namespace {

// Allowed, because two windows share one class and each has only some of its widgets.
const std::vector<std::string> kMayBeMissing = {
    "WndHuntPlace: Char/Offset/name_back/text", "WndHuntPlace: Window/Offset/task2/zone/req_item",
    "WndPoisonPlace: Char/Offset/name", "WndPoisonPlace: Window/Offset/task2/zone/req_item1",
    "WndPoisonPlace: Window/Offset/task2/zone/req_item2"};

const bool is_watched = [] {
    Driver::at_the_end = [] {
        for (const std::string& path : Forms::Missing()) {
            EXPECT_TRUE(Contains(kMayBeMissing, path)) << "no template has " << path;
        }
    };
    return true;
}();

}  // namespace
