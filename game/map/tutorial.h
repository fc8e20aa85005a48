// The pointer: dims the screen but for a hole over a widget, says something, and waits for a press into the
// hole or on its button. It is one object of the map's scene and lies over all windows and levels.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"
#include "game/data/springs.h"

// What one step shows. Widgets are named by their path on a wide and on a tall screen; "{HUD_BOTTOM}" and its
// like stand for the form that is shown, "POINTTASK_7" for the icon of quest 7. Angles say where the text
// stands, in degrees: 0 to the right of the widget, 90 above it.
struct t_tutorial_step {
    std::string h_zone_wname = {}, v_zone_wname = {};
    float h_rotate = 0, v_rotate = 0;
    float h_distance = 0, v_distance = 0;
    std::string wnd_text = {};  // a term; empty: the arrow alone. "#TERM" is said after the first press
    bool arrow_present = true;
    float arrow_place_k = 0.5f;  // from the words (0) to the widget (1)
    bool button_present = false;
    float arrow_rot_angle = 0, h_arrow_rot_distance = 0, v_arrow_rot_distance = 0;
};

// "{HUD_BOTTOM}/HUDBTN_SHOP" -> "MAP&HUD/HUD/V/iPAD/HUD_BOTTOM/HUDBTN_SHOP"
std::string TutorialWidget(std::string_view path);

// On what it shall not aim at the middle of.
class ItemHintPos : public Component {
public:
    Vec2 HintOffset;  // in the units of a room's picture
};

class WndTutorial : public Component {
public:
    static constexpr int kFrameOrder = 2000;  // after everybody whom it may point at

    void WndOpen(const t_tutorial_step& step);
    void WndOpenEx(const t_tutorial_step& step);  // without dimming at first
    void Message(std::string_view term);          // in the middle of the screen, with a button
    void Close();

    bool IsOpen() const { return is_shown_; }
    bool WasButtonPressed() const { return button_pressed_; }  // how the last step was left
    bool WasZonePressed() const { return zone_pressed_; }
    bool IsZoomLesson() const;  // the room's zoom ends it

    void ZonePressed();
    void ButtonPressed();
    void WrongPressed();    // beside the hole
    void DarkTouched();     // the same, while the finger is down
    void WrongPressedLo();  // dims fully and says its words, as after such a press

    void ManualRemoveSet(bool mode);  // presses don't close it; taking that back does
    void ManualSetSecondArrow(std::string_view h_zone2_wname, std::string_view v_zone2_wname);
    void SetButtonPresent(bool present) { step_.button_present = present; }

    // ---- The dark and its hole, until it closes
    void HoleSetParams(bool blocksRaycasts, float scaleX, float scaleY);
    void HoleForceOutOfScreen() { hole_is_away_ = true; }
    void BackSetAlpha(float alpha) { dark_.SetGoal(alpha); }  // 1: as dark as it gets

    // ---- Instead of one hole: bricks over the cells of a board. A dark one is beside the hole, a clear one
    // is the hole. `sqr22` and `sqr33` are the squares of the cells 2 2 and 3 3.
    void ManualCustomBackSet(bool mode);
    Object ManualCustomBackGet() const { return object.Child("back/widgets/custom"); }
    void ManualCustomBackClear();
    Object ManualCustomBackAdd(Object sqr22, Object sqr33, int x, int y, int w, int h, bool is_black);

    void Awake() override;
    void Update() override;

private:
    void Begin(const t_tutorial_step& step, float alpha);
    void Lay();
    void LayArrow(Object arrow, Vec2 target, Vec2 place, Vec2 edge, float turn, float turned_distance);
    Object Target(const std::string& h_wname, const std::string& v_wname) const;
    void Leave(bool& how);

    t_tutorial_step step_;
    std::string h_zone2_wname, v_zone2_wname;  // of a second arrow
    GameCoreData::t_spring dark_;
    bool is_shown_ = false, button_pressed_ = false, zone_pressed_ = false;
    bool removed_by_hand_ = false, hides_text_ = false, hole_is_away_ = false;
    bool hole_is_seen_ = false, is_whispering_ = false;
};

namespace GameCoreData {
Ref<WndTutorial> GetWndTutorial();
bool PointerIsOpen();  // something is being explained
}  // namespace GameCoreData
