// Places the parts of the HUD: bands along the edges of the screen, clear of notches, and buttons spread over
// them.
#include "engine/scene/visual.h"
#include "game/data/player/device.h"
#include "game/map/encounters/flags.h"
#include "game/map/hud/hud.h"
#include "game/map/hud/map_and_hud.h"
#include "game/map/map_zoom.h"
#include "game/ui/rect_widgets.h"
#include "game/ui/screen_layout.h"

using namespace ScreenLayout;

namespace {

void PlaceY(Object part, float y) { part.SetPosition({part.Position().x, y}); }
void PlaceX(Object part, float x) { part.SetPosition({x, part.Position().y}); }

// Moves a part horizontally from its authored place.
void Shift(Object part, float x) { RectLib::SetOffsetX(part, x, true); }

// The height of the row of buttons below the upper band in portrait.
float RoomForButtons(const t_window_orientation_data& shape) {
    return !bPortrait ? 0 : GameCoreData::IsMobileSquare() ? 40 : 110 * shape.UIScaleK;
}

}  // namespace

void MapHud::UpdateWidgets() {
    if (const Ref<MapAndHud> holder = GameCoreData::GetMapAndHud()) {
        holder->object.Child("HUD").SetActive(!friend_mode);
        holder->object.Child("FRIEND_HUD").SetActive(friend_mode);
    }
    for (const int oid : {0, 1}) {
        PlaceBands(oid);
        PlaceButtons(oid);
    }
    map.flags.UpdateWidgets();
}

void MapHud::PlaceBands(int oid) const {
    const t_window_orientation_data& shape = GetWOD(oid);
    const float top = hud_shift_top[oid], bottom = hud_shift_bottom[oid];
    const float edge = shape.HudY - shape.BeltH, aside = shape.HudX - shape.BeltW;
    const auto band = [](Object part, float y, float height) {
        PlaceY(part, y);
        part.SetHeight(height);
    };
    band(Widget(oid, "HUD_BOTTOM"), bottom - edge, 2 * shape.BeltH);
    band(Widget(oid, "HUD_TOP"), edge - top, 2 * shape.BeltH);
    const float film = oid == 0 ? shape.BeltH : 2 * shape.BeltH;  // lower in landscape, to save height
    band(TrailerBand(oid, "HUD_BOTTOM"), film / 2 - shape.HudY, film);
    band(TrailerBand(oid, "HUD_TOP"), shape.HudY - film / 2, film);

    const float room = RoomForButtons(shape);
    const float height = 2 * (shape.HudY - 2 * shape.BeltH) - top - bottom - (oid == 0 ? 0 : room + 100);
    const auto column = [&](std::string_view name, float x) {
        const Object part = Widget(oid, name);
        part.SetPosition({x, shape.HudY - 2 * shape.BeltH - top - room});
        part.SetHeight(height);
    };
    column("HUD_LEFT", hud_shift_left[oid] - aside);
    column("HUD_RIGHT", aside - hud_shift_right[oid]);
}

void MapHud::PlaceButtons(int oid) const {
    const float left = hud_shift_left[oid], right = hud_shift_right[oid];
    const Object top = Widget(oid, "HUD_TOP"), bottom = Widget(oid, "HUD_BOTTOM");
    for (const char* part : {"list_back/list_back_R", "HUDBTN_COLLECTION", "button_show"})
        Shift(bottom.Child(part), -right);
    for (const char* part : {"list_back/list_back_L", "HUDBTN_CANDLE"}) Shift(bottom.Child(part), left);
    Shift(top.Child("button_dravo"), -right);
    Shift(top.Child("HUD_AVATAR"), left);
    if (oid == 1) {
        Shift(top.Child("HUD_STATS"), -right);
        Shift(top.Child("button_options"), left);
    } else {
        // The plates of the upper band share the remaining width evenly.
        const float plate = top.Child("HUD_ENERGY").Size().x, money = plate + 15;  // coins stick out
        const float from = left - 570, gap = (880 - right - from - 3 * 60 - plate - 3 * money) / 8;
        const float pitch = 60 + gap;  // of the small buttons
        float x = from + gap + 30;
        for (const char* name : {"button_options", "button_mail", "button_records"}) {
            const Object button = top.Child(name);
            PlaceX(button, x);
            x += pitch;
            if (const Ref<Visual> visual = button.Get<Visual>())  // a tap counts for the nearest one
                visual->padding.left = visual->padding.right =
                    (button.Size().x - pitch / button.Scale().x) / 2;
        }
        PlaceX(top.Child("HUD_ENERGY"), x += plate / 2 - 30);
        PlaceX(top.Child("HUD_STATS/HUD_GOLD"), x += (plate + money) / 2 + gap);
        PlaceX(top.Child("HUD_STATS/HUD_CRYSTALS"), x += money + gap);
        PlaceX(top.Child("HUD_STATS/HUD_CANDLES"), x += money + gap);
    }
    const float margin = oid == 0 ? 120 : GameCoreData::IsMobileSquare() ? 160 : 190;
    const float middle = (left - right) / 2, step = (window_w - left - right - 2 * margin) / 6;
    float x = middle - 2 * step;
    for (const char* button : {"SHOP", "INVENTORY", "FRIENDS", "JOURNAL", "FACTIONS"}) {
        PlaceX(bottom.Child(std::string("HUDBTN_") + button), x);
        x += step;
    }
}
