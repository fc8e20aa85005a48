#include "game/data/player/device.h"
#include "game/map/quests/tutorial.h"
#include "game/scripts/steps.h"

namespace {

using Path = std::string_view;

Ref<WndTutorial> Pointer() { return GameCoreData::GetWndTutorial(); }

class PointerSteps : public SequenceSteps {
public:
    void WndTutorialOpen(Path h, Path v, float rotate, float distance, Path text, bool arrow, float arrow_k,
                         bool button) {
        Open(StepOf(h, v, rotate, rotate, distance, distance, text, arrow, arrow_k, button));
    }
    void WndTutorialOpenEx(Path h, Path v, float h_rotate, float v_rotate, float h_distance, float v_distance,
                           Path text, bool arrow, float arrow_k, bool button) {
        const auto step =
            StepOf(h, v, h_rotate, v_rotate, h_distance, v_distance, text, arrow, arrow_k, button);
        if (Pointer()) Pointer()->WndOpenEx(step);
        opened_ = true;
    }
    void WndTutorialOpenFull(Path h, Path v, float h_rotate, float v_rotate, float h_distance,
                             float v_distance, Path text, bool button, float turn, float turned_distance) {
        t_tutorial_step step =
            StepOf(h, v, h_rotate, v_rotate, h_distance, v_distance, text, true, 0.5f, button);
        step.arrow_rot_angle = turn;
        step.h_arrow_rot_distance = step.v_arrow_rot_distance = turned_distance;
        if (Pointer()) Pointer()->WndOpenEx(step);
        opened_ = true;
    }
    void WndTutorialOpenTask(int task_id, float rotate, float distance, Path text, bool arrow, float arrow_k,
                             bool button) {
        TutorialHoleSetParams(true, 0.5f, 0.5f);
        const std::string icon = Text::Cat("POINTTASK_", task_id);
        WndTutorialOpen(icon, icon, rotate, distance, text, arrow, arrow_k, button);
    }
    void WndTutorialOpenEvent(int icon_id, float rotate, float distance, Path text, bool arrow, float arrow_k,
                              bool button) {
        TutorialHoleSetParams(true, 0.5f, 0.5f);
        WndTutorialOpen(Text::Cat("MAP&HUD/HUD/H/HUD_RIGHT/FIELD/item_", icon_id),
                        Text::Cat("{HUD_RIGHT}/FIELD/item_", icon_id), rotate, distance, text, arrow, arrow_k,
                        button);
    }

    void TutorialHoleSetParams(bool blocks, float x, float y) {
        if (Pointer()) Pointer()->HoleSetParams(blocks, x, y, true);
        opened_ = true;
    }
    void ManualSetSecondArrow(Path h, Path v) {
        if (Pointer()) Pointer()->ManualSetSecondArrow(h, v);
    }
    void WndTutorialManualRemoveSet(bool mode) {
        if (Pointer()) Pointer()->ManualRemoveSet(mode);
    }
    void WndTutorialWrongPressedLo() {
        if (Pointer()) Pointer()->WrongPressedLo();
    }
    bool WndTutorialWasButtonPressed() { return Pointer() && Pointer()->WasButtonPressed(); }
    bool WndTutorialWasZonePressed() { return Pointer() && Pointer()->WasZonePressed(); }
    bool MobileIsSquare() { return GameCoreData::IsMobileSquare(); }

    void TakeBack() override {
        if (!std::exchange(opened_, false) || !Pointer()) return;
        Pointer()->ManualRemoveSet(false);
        Pointer()->Close();
        Pointer()->HoleSetParams(true, 1, 1);  // the pointer may never have been opened
    }

private:
    static t_tutorial_step StepOf(Path h, Path v, float h_rotate, float v_rotate, float h_distance,
                                  float v_distance, Path text, bool arrow, float arrow_k, bool button) {
        return {.h_zone_wname = std::string(h),
                .v_zone_wname = std::string(v),
                .h_rotate = h_rotate,
                .v_rotate = v_rotate,
                .h_distance = h_distance,
                .v_distance = v_distance,
                .wnd_text = std::string(text),
                .arrow_present = arrow,
                .arrow_place_k = arrow_k,
                .button_present = button};
    }
    void Open(const t_tutorial_step& step) {
        if (Pointer()) Pointer()->WndOpen(step);
        opened_ = true;
    }

    bool opened_ = false;  // by the running sequence
};

const auto described =
    Describe<PointerSteps>("PointerSteps")
        .Operation("WndTutorialOpen", &PointerSteps::WndTutorialOpen)
        .Operation("WndTutorialOpenEx", &PointerSteps::WndTutorialOpenEx)
        .Operation("WndTutorialOpenFull", &PointerSteps::WndTutorialOpenFull)
        .Operation("WndTutorialOpenTask", &PointerSteps::WndTutorialOpenTask)
        .Operation("WndTutorialOpenEvent", &PointerSteps::WndTutorialOpenEvent)
        .Operation("TutorialHoleSetParams", &PointerSteps::TutorialHoleSetParams)
        .Operation("ManualSetSecondArrow", &PointerSteps::ManualSetSecondArrow)
        .Operation("WndTutorialManualRemoveSet", &PointerSteps::WndTutorialManualRemoveSet)
        .Operation("WndTutorialWrongPressedLo", &PointerSteps::WndTutorialWrongPressedLo)
        .Operation("WndTutorialWasButtonPressed", &PointerSteps::WndTutorialWasButtonPressed)
        .Operation("WndTutorialWasZonePressed", &PointerSteps::WndTutorialWasZonePressed)
        .Operation("MobileIsSquare", &PointerSteps::MobileIsSquare);

}  // namespace
