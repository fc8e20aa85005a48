// A button of three pieces, as wide as its words need. Its object has the children "Normal" and "Pressed"
// with the pieces "L", "C" and "R", the label "text", and "Button", which takes the clicks.
#pragma once

#include <string>
#include <string_view>

#include "game/ui/rect_content.h"
#include "game/ui/uniform_scale.h"

enum class WFB_kind { BigButton, Unknown, BigButton80, NoRescale, BigButton90, BigButton70 };

class WndFlexibleButton : public Component {
public:
    float AddonW = 0;  // room beside the words
    float MinimumW = 0;
    float FixedW = 0;  // above 0: whatever the words
    WFB_kind kind = WFB_kind::BigButton;
    Object icon;  // beside the words, if there is one
    float icon_offset = 0;
    bool icon_at_left = false;
    float button_w = 0;  // with its ends

    void Awake() override;
    void Update() override;

    std::string Text() const { return RectLib::GetText(title_); }
    void SetText(std::string_view text);
    void SetTerm(std::string_view term);
    float GetButtonW() const { return button_w; }

private:
    void FindParts();
    void ShowPressed(bool pressed);
    void Refit(float text_width);

    Object normal_[3], pressed_[3];  // left, centre, right
    Object title_, button_;
    float fitted_ = -1;  // the width of the words that it was fitted to
    UniformScale::Watch parent_scale_;
};
