#include "game/ui/layout_parts.h"

#include <algorithm>

#include "game/data/player/device.h"
#include "game/ui/rect_content.h"
#include "game/ui/screen_layout.h"

namespace {
const auto fit = Describe<WindowFitScale>("WindowFitScale")
                     .Field("is_vertical", &WindowFitScale::is_vertical)
                     .Field("max_possible_scale", &WindowFitScale::max_possible_scale);
const auto selector = Describe<SelectorPADorPHONE>("SelectorPADorPHONE");
const auto offset_described = Describe<MakeOffset>("MakeOffset")
                                  .Field("offset", &MakeOffset::offset)
                                  .State(&MakeOffset::init_p)
                                  .State(&MakeOffset::init_p_saved);
const auto dependancy = Describe<RectDependancy>("RectDependancy")
                            .Field("root", &RectDependancy::root)
                            .Field("rotation", &RectDependancy::rotation)
                            .Field("ParentPoint", &RectDependancy::ParentPoint);
const auto copy = Describe<CopyScaleFrom>("CopyScaleFrom").Field("goCopyFrom", &CopyScaleFrom::goCopyFrom);
const auto black = Describe<StdBlackBack>("StdBlackBack");
}  // namespace

void WindowFitScale::Awake() {
    ScreenLayout::OrientationAddListener(*this);
    Rescale();
}
void WindowFitScale::OnDestroy() { ScreenLayout::OrientationRemoveListener(*this); }

void WindowFitScale::Rescale() {
    using namespace ScreenLayout;
    const int oid = is_vertical;
    const Vec2 size = object.Size();
    if (size.x <= 0 || size.y <= 0) return;
    const float sx = std::max(hud_shift_left[oid], hud_shift_right[oid]);
    const float sy = std::max(hud_shift_top[oid], hud_shift_bottom[oid]);
    float k = std::min((2 * GetWOD(oid).HudY - 2 * sy) / size.y, (window_w - 2 * sx) / size.x);
    if (max_possible_scale != 0) k = std::min(k, max_possible_scale);
    object.SetScale(k);
}

void SelectorPADorPHONE::Awake() {
    const bool square = GameCoreData::IsMobileSquare();
    object.Child("iPAD").SetActive(square);
    object.Child("iPHONE").SetActive(!square);
}

void MakeOffset::Awake() { UpdateWidgets(); }
void MakeOffset::SaveLocalP() {
    if (std::exchange(init_p_saved, true)) return;
    init_p = object.Position();
}
void MakeOffset::UpdateWidgets() {
    SaveLocalP();
    object.SetPosition(init_p + offset);
}
void MakeOffset::SetOffsetX(float x) {
    offset.x = x;
    UpdateWidgets();
}
void MakeOffset::SetOffsetY(float y) {
    offset.y = y;
    UpdateWidgets();
}
void MakeOffset::SetOffsetInitX(float x) {
    SaveLocalP();
    init_p.x = x;
    UpdateWidgets();
}
void MakeOffset::SetOffsetInitY(float y) {
    SaveLocalP();
    init_p.y = y;
    UpdateWidgets();
}

void RectDependancy::Update() {
    if (!root) return;
    object.SetAngle(root.Angle() + rotation);
    object.SetPosition(root.Position() + Affine::Of({}, root.Angle(), {1, 1})(ParentPoint));
}

void CopyScaleFrom::Update() { object.SetScale(goCopyFrom.Scale()); }

void StdBlackBack::Awake() { RectLib::SetImageColor(object, {0, 0, 0, 160 / 255.0f}); }
