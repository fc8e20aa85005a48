// The shape of the screen for the game's layouts: figures of both orientations, margins for notches, and the
// list of those who want to hear of a turn. Index 0 is landscape, 1 portrait.
#pragma once

class OrientationListener;
class OrientationChangeScale;

// How the 2048 wide canvas lies on the screen in one orientation.
struct t_window_orientation_data {
    int oid = 0;
    float kWScale = 0, kHScale = 0;  // units a pixel, along and across the map's window
    float mobile_w = 0, mobile_h = 0;
    float BeltH = 0, BeltW = 0;  // half height of the HUD's bands
    float HudY = 0, HudX = 0;    // half the canvas
    float UIScaleK = 0;          // an upright screen is narrow: its HUD is larger
};

void MapOrientationChanged(bool turned);  // not turned: another size alone. The map defines it

namespace ScreenLayout {

inline constexpr float window_w = 2048, window_h = 1536;  // the map's design size

inline bool bPortrait = false;
// How far the HUD keeps from the screen's edges, in units.
inline float hud_shift_left[2], hud_shift_right[2], hud_shift_top[2], hud_shift_bottom[2];

const t_window_orientation_data& GetWOD(int oid);  // of the screen's present size
void RecalcSafeArea();

// Whoever adds itself twice is told twice.
void OrientationAddListener(OrientationChangeScale& ocs);
void OrientationAddListener(OrientationListener& ol);
void OrientationRemoveListener(OrientationChangeScale& ocs);
void OrientationRemoveListener(OrientationListener& ol);

// The screen has another shape: takes its figures, then tells the map, then all scales, then all listeners.
// Who is added meanwhile hears of the next turn.
void UpdateOrientation();

inline bool has_notch = false;  // testers try the margins of such a phone

}  // namespace ScreenLayout
