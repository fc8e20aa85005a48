// A button that is as wide as its text needs. Its object has the children "Normal" and "Pressed" (each with
// the pieces "L", "C" and "R"), the label "text", and "Button", which takes the clicks.
#pragma once

#include <string>
#include <string_view>

#include "game/ui/rect_content.h"
#include "game/ui/uniform_scale.h"

enum class WFB_kind { BigButton, Unknown, BigButton80, NoRescale, BigButton90, BigButton70 };

class WndFlexibleButton : public Component {
public:
    float AddonW = 0;  // extra width beside the text
    float MinimumW = 0;
    float FixedW = 0;  // above 0: used instead of the text's width
    WFB_kind kind = WFB_kind::BigButton;
    Object icon;  // optional, beside the text
    float icon_offset = 0;
    bool icon_at_left = false;
    float button_w = 0;  // the whole width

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
    float fitted_ = -1;  // text width of the current layout
    UniformScale::Watch parent_scale_;
};
