#include "game/platform/glue/zevro_stack.h"

#include <algorithm>
#include <cmath>

#include "engine/base/screen.h"
#include "engine/base/text.h"
#include "engine/draw/painter.h"
#include "engine/draw/picture_file.h"
#include "game/data/controllers.h"
#include "game/data/player/device.h"
#include "game/map/map_zoom.h"
#include "game/map/registry.h"

namespace {

constexpr int kKeys = 0x40000000;   // a key's code is this plus its character
constexpr float kWheelSteps = 400;  // 40 a notch

struct Point {
    int x, y;
};
Point FromTop(Vec2 pixels) {
    return {static_cast<int>(pixels.x), static_cast<int>(Screen::Pixels().y - pixels.y)};
}

// The library's codes for keys.
int NumberOf(Key key) {
    const auto from = [key](Key first, char character) {
        return kKeys + character + (static_cast<int>(key) - static_cast<int>(first));
    };
    if (key >= Key::A && key <= Key::Z) return from(Key::A, 'a');
    if (key >= Key::Digit0 && key <= Key::Digit9) return from(Key::Digit0, '0');
    switch (key) {
        case Key::Escape: return zevro::KEY_Escape;
        case Key::Enter: return kKeys + '\r';
        case Key::Backspace: return kKeys + '\b';
        case Key::Tab: return kKeys + '\t';
        case Key::Space: return kKeys + ' ';
        default: return zevro::KEY_Unknown;
    }
}

// The scale of the library's screens, by the longer side of the screen. Some devices have tested values.
struct KnownScreen {
    int width, height;
    bool square;
    float factor;
};
constexpr KnownScreen kKnownScreens[] = {
    {1792, 828, false, 1.674f},     {2400, 1080, false, 2.27367f}, {2340, 1080, false, 2.220687f},
    {1080, 1920, false, 2.62f},     {828, 1792, false, 1.935f},    {1080, 2400, false, 2.66855f},
    {1080, 2340, false, 2.614685f}, {1920, 1200, true, 1.8326f},   {2000, 1200, true, 1.892578125f},
    {1620, 2160, true, 2.65f},      {1668, 2388, true, 2.53f},     {1200, 1920, true, 2.0f},
    {1200, 2000, true, 1.9142579f}};

float FactorOf(float width, float height, bool square) {
    for (const KnownScreen& known : kKnownScreens) {
        if (Vec2{width, height} == Vec2(known.width, known.height) && known.square == square)
            return known.factor;
    }
    const float longer = std::max(width, height), shorter = std::min(width, height);
    const bool landscape = width > height;
    if (!square) return landscape ? 0.147f + longer * 0.000841f : 0.541f + longer * 0.000945f;
    const bool four_by_three = std::abs(longer / shorter - 1.3333f) < 0.05f;
    if (landscape) return longer * (four_by_three ? 0.0009765625f : 0.00092773436f);
    return longer * (four_by_three ? 2.38f : 1.98f) / 2048;
}

}  // namespace

// ---- Input

bool ZevroStack::Offer(const Ask& ask) const {
    return std::any_of(screens.rbegin(), screens.rend(),
                       [&](zevro::NativeMoreGamesUI* screen) { return ask(*screen); });
}

// The deals take taps only while the map isn't covered and the whole HUD is shown.
bool ZevroStack::CanScreenBeClicked() const {
    if (IsBigWndOpen) return true;
    const Ref<MapZoom> map = GameCoreData::GetMapZoom();
    return map && map->registry.CanNewWindowBeOpened(CNWBO_SUBWNDISPAUSED) && DealsUIRenderingAlpha >= 1;
}

bool ZevroStack::Take(const Input::Event& event) {
    using Kind = Input::Event::Kind;
    const auto [x, y] = FromTop(event.kind == Kind::Wheel ? Input::Pointer() : event.place);
    const int key = NumberOf(event.key), wheel = static_cast<int>(std::lround(event.wheel * kWheelSteps));
    const auto type = [this](uint32_t character) {
        return Offer([=](auto& screen) { return screen.OnChar(character); });
    };
    if ((event.kind == Kind::FingerMove || event.kind == Kind::FingerUp) && event.finger != finger_)
        return true;
    switch (event.kind) {
        case Kind::FingerDown: {
            const bool taken =
                CanScreenBeClicked() && Offer([=](auto& screen) { return screen.OnPointerPressed(x, y); });
            if (taken) finger_ = event.finger;
            return taken;
        }
        case Kind::FingerMove: return Offer([=](auto& screen) { return screen.OnPointerMoved(x, y); });
        case Kind::FingerUp: return Offer([=](auto& screen) { return screen.OnPointerReleased(x, y); });
        case Kind::Wheel: return Offer([=](auto& screen) { return screen.OnPointerWheel(0, wheel, x, y); });
        case Kind::KeyDown: {
            const bool taken = Offer([=](auto& screen) { return screen.OnKeyPressed(key); });
            const bool writes = event.key == Key::Backspace || event.key == Key::Enter;
            return (writes && type(static_cast<uint32_t>(key - kKeys))) || taken;
        }
        case Kind::KeyUp: return Offer([=](auto& screen) { return screen.OnKeyReleased(key); });
        case Kind::Text: {
            bool taken = false;
            for (const char32_t character : Text::Characters(event.text)) taken |= type(character);
            return taken;
        }
    }
    return false;
}

// ---- Drawing

void ZevroStack::Draw(Painter& painter) {
    painter_ = &painter;
    for (zevro::NativeMoreGamesUI* screen : screens) screen->Render();
    painter_ = nullptr;
}

Picture ZevroStack::CreateImage(uint32_t width, uint32_t height, const void* data, Format format) {
    if (!data || width < 1 || height < 1 || std::max(width, height) > PictureFile::kLargestSide) return {};
    const auto* from = static_cast<const uint8_t*>(data);
    std::vector<uint8_t> pixels(size_t{4} * width * height);
    for (size_t i = 0; i < pixels.size(); i += 4) {
        const uint8_t white[] = {255, 255, 255, from[i / 4]};
        const uint8_t* const color = format == Format::Alpha ? white : from + i;
        for (size_t part = 0; part < 3; part++)
            pixels[i + part] = static_cast<uint8_t>(color[part] * color[3] / 255);
        pixels[i + 3] = color[3];
    }
    Picture image =
        Picture::Page(static_cast<int>(width), static_cast<int>(height), "of the platform library");
    image.Put(0, 0, static_cast<int>(width), static_cast<int>(height), pixels.data());
    return image;
}

Picture ZevroStack::Catch(const std::function<void()>& draw) {
    Picture picture;
    caught_ = &picture;
    draw();
    caught_ = nullptr;
    return picture;
}

void ZevroStack::DrawImage(Picture image, Vec2 scale, Vec2 place, const zevro::TRect& src,
                           const Color& colorTint) {
    if (caught_) {
        *caught_ = image;
        return;
    }
    if (!painter_) return;
    const Vec2 whole = image ? image.Size() : Vec2{1, 1};
    const Vec2 size(src.Width, src.Height);
    const auto corner = [&](float along, float down) {
        const Vec2 point = size * Vec2{along, down}, pixels = place + point * scale;
        const Vec2 at =
            image ? Vec2{(src.X + point.x) / whole.x, (src.Y + point.y) / whole.y} : Vec2{along, down};
        return Vertex{Screen::ToCanvas({pixels.x, Screen::Pixels().y - pixels.y}), at, colorTint};
    };
    const Vertex a = corner(0, 0), b = corner(1, 0), c = corner(1, 1), d = corner(0, 1);
    const Vertex triangles[] = {a, b, c, a, c, d};
    painter_->Triangles(image, triangles, Screen::Canvas());
}

// ---- The screen

zevro::TRect ZevroStack::GetViewport() {
    const Vec2 size = Screen::Pixels();
    return {0, 0, static_cast<int>(size.x), static_cast<int>(size.y)};
}

float ZevroStack::GetScaleFactor() {
    const Vec2 size = Screen::Pixels();
    return FactorOf(size.x, size.y, GameCoreData::IsMobileSquare()) / 0.7f;
}

// In landscape, the space for a notch stays free on both sides, and a bar at the lower edge shortens the
// area.
zevro::TRect ZevroStack::GetSafeArea() {
    const Vec2 size = Screen::Pixels();
    const Rect safe = Screen::Safe();
    const Vec2 from = Screen::ToPixels({safe.left, safe.bottom}),
               to = Screen::ToPixels({safe.right, safe.top});
    const auto area = [](float x, float y, float width, float height) {
        return zevro::TRect{static_cast<int>(x), static_cast<int>(y), static_cast<int>(width),
                            static_cast<int>(height)};
    };
    if (size.x > size.y) {
        const float side = std::max(from.x, size.x - to.x), bottom = from.y * 0.5f * 1.3f;
        return area(2 * side, 0, size.x - 4 * side, size.y - 2 * bottom);
    }
    return area(0, size.y - to.y, size.x, to.y - from.y);
}
