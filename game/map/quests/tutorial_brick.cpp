#include "game/map/quests/tutorial_brick.h"

#include "game/flow/media/assets.h"
#include "game/map/quests/tutorial.h"
#include "game/ui/rect_content.h"

namespace {
const auto described = Describe<TutorialBlackBrickFix>("TutorialBlackBrickFix");
}  // namespace

Object TutorialBlackBrickFix::Lay(Object back, Object sqr22, Object sqr33, Cells cells, bool is_black) {
    const Object object =
        BundleAssetManager::LoadGameObject("Match3/Prefabs/M3_tutorial_black", back,
                                           Text::Cat(is_black ? "black_" : "white_", cells.x, "_", cells.y));
    const Ref<TutorialBlackBrickFix> brick = object.Get<TutorialBlackBrickFix>();
    if (!brick) return {};
    const Object image = object.Child("image");
    if (!is_black) RectLib::SetImageColor(image, {0, 0, 0, 0});
    RectLib::BtnClickCallbackSet(image, [is_black](const PointerInfo&) {
        const Ref<WndTutorial> pointer = GameCoreData::GetWndTutorial();
        if (pointer) is_black ? pointer->WrongPressed() : pointer->ZonePressed();
    });
    brick->square22_ = sqr22;
    brick->square33_ = sqr33;
    brick->cells_ = cells;
    brick->Update();
    return object;
}

void TutorialBlackBrickFix::Update() {
    if (!square22_ || !square33_) return;
    const Object back = object.Parent();
    const Vec2 first = RectLib::GetGlobalP(back, square22_),
               step = RectLib::GetGlobalP(back, square33_) - first;
    const Vec2 middle{static_cast<float>(cells_.x - 2) + static_cast<float>(cells_.w - 1) / 2,
                      static_cast<float>(cells_.y - 2) + static_cast<float>(cells_.h - 1) / 2};
    object.SetPosition(first + step * middle);
    object.Child("image").SetSize(
        {std::abs(step.x) * static_cast<float>(cells_.w), std::abs(step.y) * static_cast<float>(cells_.h)});
}
