// Fades, animated looks, trails, and objects that remove themselves.
#include "engine/base/screen.h"
#include "engine/draw/display.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/image.h"
#include "engine/draw/painter.h"
#include "engine/ui/animator.h"
#include "tests/ui/widgets.h"

namespace {

struct Effects : Widgets {};

}  // namespace

TEST_F(Effects, AFadeEndsHidden) {
    const Object fade =
        Make("<Group name='fade'><FadeInOut/><Image name='image' pic='white'/></Group>").Child("fade");
    const Object image = fade.Child("image");
    EXPECT_FALSE(image.IsActive());
    const struct {
        const char* start;
        double seconds;
        float half;
    } kFades[] = {{"FadeOutStart", 1.5, 0.5f}, {"FadeInStart", 0.5, 0.5f}};
    for (const auto& [start, seconds, half] : kFades) {
        CallOperation(start, fade);
        game.Play(seconds / 2);
        EXPECT_NEAR(image.Alpha(), half, 0.04f) << start;
        game.Play(seconds / 2 + 0.05);
        EXPECT_FALSE(image.IsActive()) << start;
    }
}

TEST_F(Effects, AClipAnimatesTheLookOfAPicture) {
    const Object root = Make(
        "<Image name='lamp' pic='white' look='brighten'/><Group name='light'>"
        "<MaterialAnimeFloat material='lamp' FieldName='look_strength' set_value='0.2' value='0.2'/>"
        "<MaterialAnimeColor material='lamp' FieldName='look_color' set_value='#ff0000' value='#ff0000'/>"
        "<Clip name='GO'><Key t='0' MaterialAnimeFloat.value='0.2' MaterialAnimeColor.value='#ff0000'/>"
        "<Key t='0.2' MaterialAnimeFloat.value='0.8' MaterialAnimeColor.value='#0000ff80'/></Clip></Group>");
    const Ref<Image> lamp = root.Child("lamp").Get<Image>();
    EXPECT_EQ(lamp->look_strength, 0.2f);
    EXPECT_EQ(lamp->look_color, (Color{1, 0, 0, 1}));
    root.Child("light").Get<Animator>()->Trigger("GO");
    game.Play(0.3);
    EXPECT_NEAR(lamp->look_strength, 0.8f, 0.01f);
    EXPECT_NEAR(lamp->look_color.b, 1, 0.01f);
    EXPECT_NEAR(lamp->look_color.a, 0.5f, 0.01f);
}

TEST_F(Effects, ATrailOutlivesWhatLeftIt) {
    ASSERT_TRUE(Display::Open("", 1280, 960, true));
    const Object root = Make(
        "<Group name='trail'><UITrail trailSystemRenderer='star' trail='0.3'/></Group>"
        "<Group name='star' size='10 10'><DestroyOnTime time='0.5'/>"
        "<Clip play='shown'><Key t='0' at='-300 0'/><Key t='0.5' at='300 0'/></Clip></Group>");
    // Plays and draws for some time; returns whether anything was drawn in the last frame.
    const auto watch = [&](double seconds) {
        constexpr double kFrame = 1 / 60.0;
        Painter painter;
        for (size_t batches = 0;; seconds -= kFrame) {
            if (seconds <= 0) return batches > 0;
            game.Play(kFrame);
            DrawList list;
            list.Build();
            painter.Begin(Screen::Canvas(), Screen::Pixels());
            painter.Draw(list);
            batches = painter.Batches();
            painter.Drop();
        }
    };
    EXPECT_TRUE(watch(0.4));
    EXPECT_TRUE(watch(0.15));
    EXPECT_FALSE(root.Child("star")) << root.Child("star").Position().x;
    EXPECT_FALSE(watch(0.4));
}
