#include "game/ui/orientation.h"

#include "game/ui/screen_layout.h"

namespace {
const auto scale = Describe<OrientationChangeScale>("OrientationChangeScale")
                       .Field("scaleV", &OrientationChangeScale::scaleV)
                       .Field("scaleH", &OrientationChangeScale::scaleH);
const auto function = Describe<OrientationFunction>("OrientationFunction");
}  // namespace

void OrientationChangeScale::Awake() {
    ScreenLayout::OrientationAddListener(*this);
    OrientationChanged();
}
void OrientationChangeScale::OnDestroy() { ScreenLayout::OrientationRemoveListener(*this); }
void OrientationChangeScale::OrientationChanged() {
    const float k = ScreenLayout::bPortrait ? scaleV : scaleH;
    object.SetScale(k);
}

void OrientationFunction::Awake() { ScreenLayout::RecalcSafeArea(); }
void OrientationFunction::OrientationChanged() { ScreenLayout::UpdateOrientation(); }
