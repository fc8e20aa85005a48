// Lays the board and the album of the gallery out as their rules will.
#include <algorithm>

#include "engine/app/screen.h"
#include "engine/scene/component.h"
#include "game/ui/rect_lib.h"
#include "game/ui/screen_layout.h"

namespace {

// Nine rows of cells fill the height of a wide screen; upright the board grows as the screen gets narrower.
struct GalleryBoard : Component {
    void Update() override {
        const float high = ScreenLayout::GetWOD(0).HudY, share = Screen::IsPhone() ? 1.0f : 0.8f;
        const float wide = Screen::IsPortrait() ? 1024 / high : 1;
        const float scale = std::min(2 * high * 0.95f * share / 900, 2048 * 0.95f * share / 900) * wide;
        RectLib::SetLocalScaleXY(object, scale, scale);
    }
};

const auto board = Describe<GalleryBoard>("GalleryBoard");

}  // namespace
