#include "game/map/tutorial.h"

void WndTutorial::WndOpen(const t_tutorial_step&) {}
void WndTutorial::WndOpenEx(const t_tutorial_step&) {}
void WndTutorial::Message(std::string_view) {}
void WndTutorial::Close() {}
bool WndTutorial::IsOpen() const { return {}; }
bool WndTutorial::WasButtonPressed() const { return {}; }
bool WndTutorial::WasZonePressed() const { return {}; }
void WndTutorial::WrongPressedLo() {}
void WndTutorial::ManualRemoveSet(bool) {}
void WndTutorial::ManualSetSecondArrow(std::string_view, std::string_view) {}
void WndTutorial::HoleSetParams(bool, float, float) {}
void WndTutorial::SetButtonPresent(bool) {}

namespace GameCoreData {
Ref<WndTutorial> GetWndTutorial() { return {}; }
}  // namespace GameCoreData
