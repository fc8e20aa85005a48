// Breaks a text into lines and tells where every letter goes. Works in units and needs no screen.
#pragma once

#include <string_view>
#include <vector>

#include "engine/base/types.h"
#include "engine/draw/font.h"

struct Letter {
    char32_t code = 0;
    Vec2 pen;  // on the base line; 0 0 is the upper left corner of the text
    float size = 0, advance = 0;
    Color color;
    bool own_color = false;  // a tag said so
    int line = 0;
};

struct TextLayout {
    std::vector<Letter> letters;  // spaces included
    std::vector<float> widths;    // of the lines, without their last spaces
    Vec2 size;                    // of all of it
    bool splits_words = false;    // one was longer than its line

    // `width`: where lines break; 0 leaves them as they are.
    static TextLayout Of(std::string_view rich_text, Font& font, float size, float width);
};
