#include "game/ui/rect_content.h"

#include "engine/draw/image.h"
#include "engine/draw/label.h"
#include "engine/ui/animator.h"
#include "engine/ui/text_field.h"

namespace RectLib {

void SetText(Object go, std::string_view text) {
    if (const Ref<Label> label = go.Get<Label>()) label->SetText(text);
}
std::string GetText(Object go) {
    const Ref<Label> label = go.Get<Label>();
    return label ? label->ShownText() : std::string();
}
std::string GetInputText(Object go) {
    const Ref<TextField> field = go.Get<TextField>();
    return field ? field->Text() : std::string();
}
void SetTerm(Object go, std::string_view term) {
    if (const Ref<Label> label = go.Get<Label>()) label->SetTerm(term);
}
std::string GetTerm(Object go) {
    const Ref<Label> label = go.Get<Label>();
    return label ? label->term : std::string();
}
void SetFontSize(Object go, float font_size) {
    if (const Ref<Label> label = go.Get<Label>()) label->font = font_size;
}
void SetTextColor(Object go, const Color& color) {
    if (const Ref<Label> label = go.Get<Label>()) label->color = color;
}
Color GetTextColor(Object go) {
    const Ref<Label> label = go.Get<Label>();
    return label ? label->color : Color{0, 0, 0, 1};
}
float GetTextWidth(Object go) {
    const Ref<Label> label = go.Get<Label>();
    return label && IsActive(go) ? label->TextSize().x : 0;
}
float GetTextHeight(Object go) {
    const Ref<Label> label = go.Get<Label>();
    return label ? label->TextSize().y : 0;
}
Vec2 GetTextLastCharPos(Object go) {
    const Ref<Label> label = go.Get<Label>();
    const auto characters = label ? label->Characters() : std::vector<Label::Character>();
    return characters.empty() ? Vec2() : Vec2{characters.back().box.right, characters.back().box.Middle().y};
}

void SetIcon(Object go, Picture spr) {
    if (const Ref<Image> image = go.Get<Image>()) image->picture = spr;
}
Picture GetIcon(Object go) {
    const Ref<Image> image = go.Get<Image>();
    return image ? image->picture : Picture();
}
void SetImageColor(Object go, const Color& color) {
    if (const Ref<Image> image = go.Get<Image>()) image->color = color;
}
Picture LoadPNG(const Files::Path& png_name) {
    const auto bytes = Files::ReadPlain(png_name);
    return bytes ? Picture::FromBytes(*bytes, png_name.string()) : Picture();
}

void SetAnimatorTrigger(Object go, std::string_view key) {
    if (const Ref<Animator> animator = go.Get<Animator>()) animator->Trigger(key);
}
void SetAnimatorFloat(Object go, std::string_view key, float value) {
    if (const Ref<Animator> animator = go.Get<Animator>()) animator->SetNumber(key, value);
}
void SetAnimatorBool(Object go, std::string_view key, bool value) {
    if (const Ref<Animator> animator = go.Get<Animator>()) animator->SetFlag(key, value);
}

void BtnClickCallbackSet(Object go, Pointer::Listener CALLBACK) {
    if (!go) return;
    BtnClickCallbackClear(go);
    Pointer::Listen(go, PointerEvent::Click, std::move(CALLBACK));
}
void BtnClickCallbackClear(Object go) { Pointer::Forget(go, PointerEvent::Click); }

}  // namespace RectLib
