// The way to the pages that say who made the game and on what terms it is played.
#include <array>

#include "game/map/application.h"
#include "game/map/launcher.h"
#include "game/map/map_zoom.h"
#include "game/windows/window.h"

namespace {

constexpr std::array<std::string_view, 4> kPages = {
    "https://mornvale.example/", "https://mornvale.example/licence", "https://mornvale.example/terms",
    "https://mornvale.example/privacy"};

class WndLegal : public Window {
public:
    void WndOpen() { Open(); }
    void BtnInfo(int page) {
        const Ref<MapZoom> map = GameCoreData::GetMapZoom();
        if (!IsOpen() || !map || page < 0 || page >= static_cast<int>(kPages.size())) return;
        map->application.OpenURL(kPages[static_cast<size_t>(page)]);
    }
};
const auto described = DescribeWindow<WndLegal>("WndLegal").Operation("BtnInfo", &WndLegal::BtnInfo);

}  // namespace

void Launcher::PrefabWndLegal() {
    if (const auto window = PrefabWindow<WndLegal>("WndLegal")) window->WndOpen();
}
