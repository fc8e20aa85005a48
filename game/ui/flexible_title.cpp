#include "game/ui/flexible_title.h"

#include <algorithm>

#include "engine/base/time.h"
#include "engine/draw/label.h"

namespace {
const auto title = Describe<WndFlexibleTitle>("WndFlexibleTitle")
                       .Field("goTitleText", &WndFlexibleTitle::goTitleText)
                       .Field("WidthAddOn", &WndFlexibleTitle::WidthAddOn)
                       .Field("min_length", &WndFlexibleTitle::min_length)
                       .Field("kind", &WndFlexibleTitle::kind,
                              {{"Unknown", WFT_kind::Unknown},
                               {"VioletTitle", WFT_kind::VioletTitle},
                               {"RedTitle", WFT_kind::RedTitle},
                               {"RedTitle80", WFT_kind::RedTitle80},
                               {"VioletTitle80", WFT_kind::VioletTitle80},
                               {"VioletTitle90", WFT_kind::VioletTitle90},
                               {"VioletTitle70", WFT_kind::VioletTitle70}});
const auto counter_described = Describe<FlexibleCounter>("FlexibleCounter")
                                   .Field("Counter", &FlexibleCounter::Counter)
                                   .Field("remove_x", &FlexibleCounter::remove_x)
                                   .Field("hide_one", &FlexibleCounter::hide_one);

constexpr float kTitleFactors[] = {0, 1, 1, 0.8f, 0.8f, 0.9f, 0.7f};
constexpr float kCounterFactor = 1.1f;
}  // namespace

void WndFlexibleTitle::Update() {
    const float factor = kTitleFactors[static_cast<int>(kind)];
    const Vec2 around = UniformScale::ParentScale(object);
    if (factor != 0 && parent_scale_.Changed(around)) UniformScale::Apply(object, factor, around);
    // The text may change by itself, with the language.
    const Ref<Label> label = goTitleText.Get<Label>();
    if (label && label->TextSize(0).x != fitted_) Refit();
}

void WndFlexibleTitle::Refit() {
    if (fitted_ < 0 && (kind == WFT_kind::VioletTitle || kind == WFT_kind::VioletTitle80)) {
        goTitleText.SetScale(1);
        RectLib::SetFontSize(goTitleText, 70);
    }
    fitted_ = goTitleText.Get<Label>()->TextSize(0).x;
    const float width = std::max(fitted_ + WidthAddOn, min_length);
    object.Child("C").SetWidth(width);
    object.Child("L").SetX(-width / 2);
    object.Child("R").SetX(width / 2);
}

void WndFlexibleTitle::SetText(std::string_view text) {
    if (Text() != text) RectLib::SetText(goTitleText, text);
    Update();
}

void WndFlexibleTitle::SetTerm(std::string_view term) {
    RectLib::SetTerm(goTitleText, term);
    Update();
}

float WndFlexibleTitle::GetScale() {
    Update();
    return object.Scale().y;
}

void FlexibleCounter::Update() {
    if (next_update_rescale_time_ <= 0) return;
    next_update_rescale_time_ -= Time::Frame();
    UniformScale::Apply(object, kCounterFactor, UniformScale::ParentScale(object));
}

void FlexibleCounter::SetCounter(int counter) {
    Counter = counter;
    UpdateCounter();
}

void FlexibleCounter::UpdateCounter() {
    const bool shown = !hide_one || Counter != 1;
    const std::string words = Text::Cat(remove_x ? "" : "x", Counter);
    const Object text = object.Child("text");
    text.SetActive(shown);
    if (shown) RectLib::SetText(text, words);
    for (size_t length = 1; length <= 5; length++) {
        object.Child(Text::Cat("back_digit", length))
            .SetActive(shown && length == std::min<size_t>(words.size(), 5));
    }
}
