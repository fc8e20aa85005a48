// What the two columns of icons beside the map have in common: how large they are, and how they scroll by
// whole icons, with a finger half an icon beyond their ends.
#pragma once

#include <cstddef>

#include "engine/scene/object.h"
#include "game/data/springs.h"

class IconColumn {
public:
    IconColumn() { place_.SetParams(200); }

    // The column is so high and holds so many icons. Icons of upright screens are larger.
    void Measure(bool is_wide, float height, size_t count);
    float Scale() const { return scale_; }
    float Margin() const { return margin_; }  // above the first icon
    float Pitch() const { return kPitch * scale_; }
    float Length() const { return Pitch() * static_cast<float>(visible_); }  // of all that fit
    bool Scrolls() const { return Last() > 0; }

    float RowOf(size_t icon) const { return static_cast<float>(icon) - place_.Get(); }  // from the top
    float AlphaOf(float row) const;  // it fades at the ends
    void ShowArrows(Object up, Object down) const;

    bool Step();  // every frame; true: it moved
    void Swipe(float pixels);
    void GoBy(int icons) { GoTo(place_.GetGoal() + static_cast<float>(icons)); }
    void GoTo(float icon);   // the nearest whole one
    void Show(size_t icon);  // at once, unless it can be seen

private:
    static constexpr float kPitch = 150;  // on a wide screen

    float Last() const;  // as far as it scrolls

    GameCoreData::t_spring place_;  // in icons
    float scale_ = 1, margin_ = 80;
    size_t count_ = 0, visible_ = 2;
    bool is_swiped_ = false;
};
