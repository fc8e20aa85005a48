// Shows a text. Line breaks and sizes are worked out at once and in units, so they never depend on the
// window. Rich text: <color=#rrggbb>, <color="red">, <size=70%> and their ends; tags may stay open.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/visual.h"

enum class Align : uint8_t { Left, Middle, Right };

class Label : public Visual {
public:
    std::string text;                // with its tags; what shows while there is no term
    std::string term;                // shows its translation, in whatever language comes
    std::string font_name = "text";  // "title" for headings and buttons
    float font = 60;                 // height of the type, in units
    Align align = Align::Middle;
    float shrink = 0;           // smallest height to which a long text may shrink
    Color shadow{0, 0, 0, 0};   // a soft double below the letters
    Color outline{0, 0, 0, 0};  // a rim around them, for numbers on a restless ground

    void SetText(std::string_view new_text);  // forgets the term
    void SetTerm(std::string_view new_term);
    const std::string& ShownText() const;  // the text that can be read, with its tags

    Vec2 TextSize() const;             // of the text as it is laid out now
    Vec2 TextSize(float width) const;  // as it would be with lines no wider than this; 0: no limit

    // Every character in reading order with its rectangle in the object's frame.
    struct Character {
        char32_t code = 0;
        Rect box;
        int line = 0;
    };
    std::vector<Character> Characters() const;
    std::vector<Color> character_colors;  // multiplies the characters' own; what it lacks stays as it is

    Vec2 ArtSize(float width) const override;
    void Draw(Painter& painter, const Placed& placed) const override;

private:
    struct LaidOut;
    const LaidOut& Lay(float width, float height) const;  // the last answers are kept
    template <class Place>
    void EachLetter(const Rect& box, Place place) const;  // place(letter, pen in the object's frame, index)

    mutable float drawn_scale_ = 0;  // pixels a unit, when it was last drawn
    mutable std::string translated_;
    mutable uint64_t terms_revision_ = 0;
    mutable std::vector<std::shared_ptr<const LaidOut>> laid_out_;
};
