#include "game/ui/uniform_scale.h"

#include <algorithm>

#include "engine/base/screen.h"
#include "game/ui/rect_content.h"

namespace UniformScale {

Vec2 ParentScale(Object object, float base, float gain) {
    const Vec2 pixels = Screen::Pixels();
    const float longer = std::max(pixels.x, pixels.y), shorter = std::min(pixels.x, pixels.y);
    const float k = 2048 / longer * (base + gain * longer / shorter);
    return RectLib::GetGlobalScale(object.Parent()) * (k * Screen::PixelsPerUnit());
}

bool Apply(Object object, float factor, Vec2 parent_scale) {
    if (parent_scale.x == 0 || parent_scale.y == 0) return false;
    object.SetScale({factor / parent_scale.x, factor / parent_scale.y});
    return true;
}

bool Watch::Changed(Vec2 parent_scale) {
    const Vec2 by = parent_scale - stored_;
    if (by.x * by.x + by.y * by.y < 1e-10f) return false;
    stored_ = parent_scale;
    return true;
}

}  // namespace UniformScale

namespace {
const auto button = Describe<ButtonUniformScale>("ButtonUniformScale")
                        .Field("kind", &ButtonUniformScale::kind,
                               {{"ButtonClose", BUS_kind::ButtonClose},
                                {"ButtonOK", BUS_kind::ButtonOK},
                                {"ButtonSmallBlueOK", BUS_kind::ButtonSmallBlueOK}});
const auto text = Describe<TextUniformScale>("TextUniformScale")
                      .Field("kind", &TextUniformScale::kind,
                             {{"Standard", TUS_kind::Standard},
                              {"Standard80", TUS_kind::Standard80},
                              {"Standard90", TUS_kind::Standard90}})
                      .State(&TextUniformScale::BASE_W)
                      .State(&TextUniformScale::BASE_H);
const auto sprites = Describe<ButtonSprites>("ButtonSprites")
                         .Field("normal", &ButtonSprites::normal)
                         .Field("pressed", &ButtonSprites::pressed);
}  // namespace

void ButtonUniformScale::Awake() { Update(); }
void ButtonUniformScale::Update() {
    const Vec2 around = UniformScale::ParentScale(object);
    if (!parent_scale_.Changed(around)) return;
    constexpr float kFactors[] = {1.3f, 1, 2};
    if (kind == BUS_kind::ButtonClose) object.SetSize({88, 88});
    UniformScale::Apply(object, kFactors[static_cast<int>(kind)], around);
}

void TextUniformScale::TakeBase() {
    if (BASE_W != 0 || BASE_H != 0) return;  // already set, here or in the object this was copied from
    BASE_W = object.Size().x;
    BASE_H = object.Size().y;
}
void TextUniformScale::Awake() {
    TakeBase();
    Update();
}
void TextUniformScale::SetBaseW(float value) {
    TakeBase();
    BASE_W = value;
}
void TextUniformScale::Update() {
    constexpr float kFactors[] = {1.1f, 0.88f, 0.99f};
    if (!UniformScale::Apply(object, kFactors[static_cast<int>(kind)], UniformScale::ParentScale(object)))
        return;
    object.SetSize({BASE_W / object.Scale().x, BASE_H / object.Scale().y});
}

void ButtonSprites::Awake() {
    const auto shows = [this](PointerEvent event, Picture ButtonSprites::*picture) {
        Pointer::Listen(object, event,
                        [this, picture](const PointerInfo&) { RectLib::SetIcon(object, this->*picture); });
    };
    shows(PointerEvent::Enter, &ButtonSprites::pressed);
    shows(PointerEvent::Exit, &ButtonSprites::normal);
    shows(PointerEvent::Up, &ButtonSprites::normal);
    shows(PointerEvent::Click, &ButtonSprites::normal);
}
