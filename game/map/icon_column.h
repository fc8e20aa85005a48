// What the two columns of icons beside the map have in common: how large they are, what of them can be seen,
// and how they scroll.
#pragma once

#include <cstddef>

#include "engine/scene/object.h"
#include "game/ui/row_scroll.h"

class IconColumn {
public:
    // The column is so high and holds so many icons. Icons of upright screens are larger.
    void Measure(bool is_wide, float height, size_t count);
    float Scale() const { return scale_; }
    float Margin() const { return margin_; }  // above the first icon
    float Pitch() const { return kPitch * scale_; }
    float Length() const { return Pitch() * static_cast<float>(visible_); }  // of all that fit
    bool Scrolls() const { return scroll_.End() > 0; }

    float RowOf(size_t icon) const { return static_cast<float>(icon) - scroll_.Get(); }  // from the top
    float AlphaOf(float row) const;  // it fades at the ends
    void ShowArrows(Object up, Object down) const;

    bool Step() { return scroll_.Step(); }  // every frame; true: it moved
    void Swipe(float pixels) { scroll_.Swipe(pixels); }
    void GoBy(float icons) { scroll_.Go(icons); }
    void GoTo(float icon) { scroll_.GoTo(icon); }
    void Show(size_t icon);  // at once, unless it can be seen

private:
    static constexpr float kPitch = 150;  // on a wide screen

    RowScroll scroll_{200};
    float scale_ = 1, margin_ = 80;
    size_t visible_ = 2;
};
