// A ribbon as wide as its words need, and a badge with a number. Their ribbon's children: "L", "C", "R" and
// the label.
#pragma once

#include <string>
#include <string_view>

#include "game/ui/rect_content.h"
#include "game/ui/uniform_scale.h"

enum class WFT_kind {
    Unknown,
    VioletTitle,
    RedTitle,
    RedTitle80,
    VioletTitle80,
    VioletTitle90,
    VioletTitle70
};

class WndFlexibleTitle : public Component {
public:
    Object goTitleText;
    float WidthAddOn = 0;  // room beside the words
    float min_length = 0;
    WFT_kind kind = WFT_kind::Unknown;  // Unknown: keeps its authored scale

    void Awake() override { Update(); }
    void Update() override;

    std::string Text() const { return RectLib::GetText(goTitleText); }
    void SetText(std::string_view text);
    void SetTerm(std::string_view term);
    float GetScale();  // its own, also before it was ever active

private:
    void Refit();

    float fitted_ = -1;  // the width of the words that it was fitted to
    UniformScale::Watch parent_scale_;
};

// "x5" on a backing that fits. Children: "back_digit1" to "back_digit5", for texts of so many characters, and
// "text".
class FlexibleCounter : public Component {
public:
    int Counter = 0;
    bool remove_x = false;
    bool hide_one = false;

    void Awake() override { UpdateCounter(); }
    void Update() override;
    void OnScreenChanged() override { next_update_rescale_time_ = 1; }

    int counter() const { return Counter; }
    void SetCounter(int counter);

private:
    void UpdateCounter();

    float next_update_rescale_time_ = 1;  // it adapts in the first second, then keeps its scale
};
