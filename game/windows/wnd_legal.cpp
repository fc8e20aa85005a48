// The credits, terms and licences, as pages of text.
#include <array>

#include "game/map/launcher.h"
#include "game/windows/window.h"

namespace {

constexpr std::array<std::string_view, 4> kPages = {"UI_SETTINGS_CREDITS_TEXT", "UI_LEGAL_LICENCES_TEXT",
                                                    "UI_LEGAL_TERMS_TEXT", "UI_LEGAL_PRIVACY_TEXT"};

class WndLegal : public Window {
public:
    void WndOpen() { Open(); }
    void BtnInfo(int page) {
        if (!IsOpen() || page < 0 || page >= std::ssize(kPages)) return;
        AudioBtnClick();
        Launcher::PrefabWndTextZoom(kPages[page]);
    }
};
const auto described = DescribeWindow<WndLegal>("WndLegal").Operation("BtnInfo", &WndLegal::BtnInfo);

}  // namespace

void Launcher::PrefabWndLegal() {
    if (const auto window = PrefabWindow<WndLegal>("WndLegal")) window->WndOpen();
}
