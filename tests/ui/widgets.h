// Fixture for tests of widgets: an empty scene of 1280 x 960 pixels, and helpers that create widgets.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/text.h"
#include "engine/template/templates.h"
#include "tests/driver/driver.h"
#include "tests/engine/samples.h"

struct Widgets : testing::Test {
    const TestFolder folder;
    Driver game{{.app = {.width = 1280, .height = 960, .drawing = false},
                 .scene = "Empty",
                 .save_folder = folder / "saves"}};

    static Object Make(std::string_view inside) {
        const std::string xml = Text::Cat("<Template name='test'>", inside, "</Template>");
        return Templates::BuildText(xml, "test.xml", {});
    }
};
