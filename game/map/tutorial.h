// The pointer: dims the screen but for a hole over a widget, says something, and waits for a press into the
// hole or on its button. It is one object of the map's scene and lies over all windows and levels.
#pragma once

#include <string>
#include <string_view>

#include "game/ui/orientation.h"

// What one step shows. Widgets are named by their path on a wide and on a tall screen. Angles say where the
// text stands, in degrees: 0 to the right of the widget, 90 above it.
struct t_tutorial_step {
    std::string h_zone_wname, v_zone_wname;
    float h_rotate = 0, v_rotate = 0;
    float h_distance = 0, v_distance = 0;
    std::string wnd_text;  // a term; empty: the arrow alone
    bool arrow_present = true;
    float arrow_place_k = 0.5f;
    bool button_present = false;
    float arrow_rot_angle = 0, h_arrow_rot_distance = 0, v_arrow_rot_distance = 0;
};

class WndTutorial : public OrientationListener {
public:
    void WndOpen(const t_tutorial_step& step);
    void WndOpenEx(const t_tutorial_step& step);  // without dimming at first
    void Message(std::string_view term);          // in the middle of the screen, with a button
    void Close();

    bool IsOpen() const;
    bool WasButtonPressed() const;  // how the last step was left
    bool WasZonePressed() const;

    void WrongPressedLo();            // dims fully and says its words, as after a press beside the hole
    void ManualRemoveSet(bool mode);  // presses don't close it; taking that back does
    void ManualSetSecondArrow(std::string_view h_zone2_wname, std::string_view v_zone2_wname);
    void HoleSetParams(bool blocksRaycasts, float scaleX, float scaleY);
    void SetButtonPresent(bool present);
};

namespace GameCoreData {
Ref<WndTutorial> GetWndTutorial();
}  // namespace GameCoreData
