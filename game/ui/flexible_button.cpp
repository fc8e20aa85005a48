#include "game/ui/flexible_button.h"

#include <algorithm>

#include "engine/draw/label.h"

namespace {
const auto described = Describe<WndFlexibleButton>("WndFlexibleButton")
                           .Field("AddonW", &WndFlexibleButton::AddonW)
                           .Field("MinimumW", &WndFlexibleButton::MinimumW)
                           .Field("FixedW", &WndFlexibleButton::FixedW)
                           .Field("kind", &WndFlexibleButton::kind,
                                  {{"BigButton", WFB_kind::BigButton},
                                   {"Unknown", WFB_kind::Unknown},
                                   {"BigButton80", WFB_kind::BigButton80},
                                   {"NoRescale", WFB_kind::NoRescale},
                                   {"BigButton90", WFB_kind::BigButton90},
                                   {"BigButton70", WFB_kind::BigButton70}})
                           .Field("icon", &WndFlexibleButton::icon)
                           .Field("icon_offset", &WndFlexibleButton::icon_offset)
                           .Field("icon_at_left", &WndFlexibleButton::icon_at_left);

// Scales by kind; 0: keeps the scale of the template.
constexpr float kFactors[] = {1.1f, 1.1f, 0.88f, 0, 0.99f, 0.77f};
}  // namespace

// Looks up the parts on first use, because windows set texts before the button's Awake.
void WndFlexibleButton::FindParts() {
    if (title_ || button_) return;
    constexpr const char* kPieces[] = {"L", "C", "R"};
    for (size_t i = 0; i < 3; i++) {
        normal_[i] = object.Child(Text::Cat("Normal/", kPieces[i]));
        pressed_[i] = object.Child(Text::Cat("Pressed/", kPieces[i]));
    }
    title_ = object.Child("text");
    button_ = object.Child("Button");
    if (kind != WFB_kind::Unknown && kind != WFB_kind::NoRescale) {
        title_.SetScale(1);
        RectLib::SetFontSize(title_, 70);
    }
}

void WndFlexibleButton::Awake() {
    FindParts();
    ShowPressed(false);
    if (button_) {
        const auto shows = [this](PointerEvent event, bool pressed) {
            Pointer::Listen(button_, event, [this, pressed](const PointerInfo&) { ShowPressed(pressed); });
        };
        shows(PointerEvent::Enter, true);
        shows(PointerEvent::Exit, false);
        shows(PointerEvent::Up, false);
    }
    Update();
}

void WndFlexibleButton::ShowPressed(bool pressed) {
    for (size_t i = 0; i < 3; i++) {
        normal_[i].SetActive(!pressed);
        pressed_[i].SetActive(pressed);
    }
}

void WndFlexibleButton::Update() {
    const Vec2 around = UniformScale::ParentScale(object, 0.9f, 0.2f);
    const float factor = kFactors[static_cast<int>(kind)];
    if (factor != 0 && parent_scale_.Changed(around)) UniformScale::Apply(object, factor, around);
    // The text may change by itself, with the language.
    const Ref<Label> label = title_.Get<Label>();
    const float width = label ? label->TextSize(0).x : 0;
    if (width != fitted_) Refit(width);
}

void WndFlexibleButton::SetText(std::string_view text) {
    FindParts();
    if (Text() != text) RectLib::SetText(title_, text);
    Update();
}

void WndFlexibleButton::SetTerm(std::string_view term) {
    FindParts();
    RectLib::SetTerm(title_, term);
    Update();
}

void WndFlexibleButton::Refit(float text_width) {
    fitted_ = text_width;
    float width = std::max(text_width + AddonW, MinimumW);
    if (icon) {
        const float share = icon_offset + icon.Size().x / 2;
        const float side = icon_at_left ? 1.0f : -1.0f;
        title_.SetX(side * share / 2);
        icon.SetX(side * (share / 2 - text_width / 2 - icon_offset));
        width += share;
    }
    if (FixedW > 0) width = FixedW;
    for (const Object* pieces : {normal_, pressed_}) {
        pieces[1].SetWidth(width / pieces[1].Scale().x);
        pieces[0].SetX(-width / 2);
        pieces[2].SetX(width / 2);
    }
    button_w = width + 2 * normal_[0].Size().x * normal_[0].Pivot().x;
    button_.SetWidth(button_w);
}
