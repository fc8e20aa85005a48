// Letters. A font is a chain of font files: each character comes from the first one that has it, so a line
// may mix Latin, Cyrillic, Japanese, Korean and Chinese. Measures are for type one unit high; they never
// depend on the window. Which files make up a font stands in the text asset "fonts": a line each, name and
// files in their order.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/draw/picture.h"

class Font {
public:
    static Font& Named(std::string_view name);  // an unknown name is "text"
    static bool Has(std::string_view name);
    ~Font();

    float Above() const;  // from the base line to the top of a line
    float Below() const;  // and down to its end
    float Advance(char32_t character);
    float Kerning(char32_t first, char32_t second);

    // A character drawn about `pixels` high, in one of the pages that all fonts share. Good for this frame.
    struct Glyph {
        Picture page;                  // empty for a space
        Vec2 upper_left, lower_right;  // in the page, 0 to 1
        Rect box;                      // for type one unit high, from the pen
        uint64_t page_number = 0;
    };
    const Glyph& Drawn(char32_t character, int pixels);

private:
    struct Face;
    struct Chain;
    explicit Font(std::unique_ptr<Chain> chain);
    static std::map<std::string, std::unique_ptr<Font>, std::less<>>& All();
    Face* FaceOf(char32_t character) const;
    Face* Main() const;

    std::unique_ptr<Chain> chain_;
};
