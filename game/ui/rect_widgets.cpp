#include "game/ui/rect_widgets.h"

#include "engine/draw/image.h"
#include "game/flow/media/image_resource.h"
#include "game/flow/media/image_streaming.h"
#include "game/ui/flexible_button.h"
#include "game/ui/flexible_title.h"
#include "game/ui/layout_parts.h"
#include "game/ui/text_parts.h"

namespace RectLib {

namespace {

// Adds the component for pictures or offsets if the template doesn't have it.
template <class T>
Ref<T> GetOrAdd(Object go) {
    const Ref<T> there = go.Get<T>();
    return there ? there : go.Add<T>();
}

Ref<MakeOffset> OffsetOf(Object go, bool anyway) {
    return anyway ? GetOrAdd<MakeOffset>(go) : go.Get<MakeOffset>();
}

void SetIconOf(Object go, std::string_view folder, int id) {
    SetImageResource(go, id < 1 ? std::string() : Text::Cat(folder, id));
}

}  // namespace

void SetTextRunning(Object go, std::string_view text) {
    if (const auto running = go.Get<TextRunningChar>()) running->SetText(text);
}
void SetTextRunningChar(Object go, float t) {
    if (const auto running = go.Get<TextRunningChar>()) running->SetTime(t);
}
void SetTextRunningAlpha(Object go, float alpha) {
    if (const auto running = go.Get<TextRunningChar>()) running->SetTextAlpha(alpha);
}
void SetTextRunningUpdate(Object go) {
    if (const auto running = go.Get<TextRunningChar>()) running->UpdateText();
}

void SetFlexibleTitleTerm(Object go, std::string_view term) {
    if (const auto title = go.Get<WndFlexibleTitle>()) title->SetTerm(term);
}
void SetFlexibleTitleText(Object go, std::string_view text) {
    if (const auto title = go.Get<WndFlexibleTitle>()) title->SetText(text);
}
std::string GetFlexibleTitleText(Object go) {
    const auto title = go.Get<WndFlexibleTitle>();
    return title ? title->Text() : std::string();
}
void SetFlexibleButtonTerm(Object go, std::string_view term) {
    if (const auto button = go.Get<WndFlexibleButton>()) button->SetTerm(term);
}
void SetFlexibleButtonText(Object go, std::string_view text) {
    if (const auto button = go.Get<WndFlexibleButton>()) button->SetText(text);
}
void SetFlexibleButtonCallback(Object go, Pointer::Listener CALLBACK) {
    BtnClickCallbackSet(go.Child("Button"), std::move(CALLBACK));
}
float GetFlexibleButtonW(Object go) {
    const auto button = go.Get<WndFlexibleButton>();
    return button ? button->GetButtonW() * go.Scale().x : 0;
}
void SetFlexibleCounter(Object go, int counter) {
    if (const auto badge = go.Get<FlexibleCounter>()) badge->SetCounter(counter);
}
void SetTextUniformBaseW(Object go, float W) {
    if (const auto text = go.Get<TextUniformScale>()) text->SetBaseW(W);
}

void SetOffsetX(Object go, float x, bool anyway) {
    if (const auto offset = OffsetOf(go, anyway)) offset->SetOffsetX(x);
}
void SetOffsetY(Object go, float y, bool anyway) {
    if (const auto offset = OffsetOf(go, anyway)) offset->SetOffsetY(y);
}
void SetOffsetInitX(Object go, float x, bool anyway) {
    if (const auto offset = OffsetOf(go, anyway)) offset->SetOffsetInitX(x);
}
void SetOffsetInitY(Object go, float y, bool anyway) {
    if (const auto offset = OffsetOf(go, anyway)) offset->SetOffsetInitY(y);
}

void SetImageResource(Object go, std::string_view image_name) {
    if (!go.Get<Image>()) return;
    if (const auto picture = GetOrAdd<ImageResource>(go)) picture->SetImageName(image_name);
}
void SetImageStreaming(Object go, std::string_view image_name) {
    if (!go.Get<Image>()) return;
    if (const auto picture = GetOrAdd<ImageStreaming>(go)) picture->SetImageName(image_name);
}
void SetInvBigIcon(Object go, int inv_id) { SetIconOf(go, "ItemBig/inventory_", inv_id); }
void SetColBigIcon(Object go, int inv_id) { SetIconOf(go, "Collection/", inv_id); }
void SetCharSmallIcon(Object go, int char_id) { SetIconOf(go, "Characters/icon/image", char_id); }
void SetCharBigIcon(Object go, int char_id) { SetIconOf(go, "Characters/big/image", char_id); }

}  // namespace RectLib
