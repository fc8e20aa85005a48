// Explains what the player can hunt on the map.
#include "game/map/launcher.h"
#include "game/windows/window.h"

namespace {

class WndTutorialHunt : public SilentWindow {
public:
    void WndOpen() { Open(); }

private:
    std::string RegistryName() const override { return "Windows::TutorialHunt"; }
};
const auto described = DescribeWindow<WndTutorialHunt>("WndTutorialHunt");

}  // namespace

void Launcher::PrefabWndTutorialHunt() {
    if (const auto window = PrefabWindow<WndTutorialHunt>("WndTutorialHunt")) window->WndOpen();
}
