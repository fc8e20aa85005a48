// A level that covers the map: a search, a board or a puzzle. The windows around a level (pause, leaving,
// loss, win, time over) call every Level; only the running one acts.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

class Level : public Component {
public:
    virtual bool IsInLevel() const = 0;  // from its loading screen until the map is shown again
    virtual int ID() const = 0;          // its location; 0 while none runs
    // The level hides the whole map for at least another second: the map's pictures may be unloaded.
    virtual bool CoversMap() const { return false; }

    // ---- Begin: shows the loading screen and loads the level behind it
    void Launch(std::string_view level_name, const std::vector<int>& boosters);
    virtual void BtnPreLoad(std::string_view /*level_name*/) {}
    virtual void BtnLoad(std::string_view /*level_name*/, const std::vector<int>& /*boosters*/) {}
    virtual bool IsBtnClosePresent() const { return true; }  // false: a tutorial that can't be left

    virtual void BtnPause() {}
    virtual void BtnResume() {}
    virtual void BtnCloseHO() {}  // asks the player whether to leave
    virtual void BtnExitCancel() {}
    virtual void BtnExitSure() {}
    virtual void BtnCloseLoss() {}
    virtual void BtnRetry() { BtnCloseLoss(); }
    virtual void BtnWinOK() {}
    virtual void BtnLevelUpOK() {}
    virtual void AppPauseRequest() {}                 // the player left the app
    virtual void ShopHintClose() {}                   // the quick shop for helpers was closed
    virtual void UpdateHintData() {}                  // the number of helpers has changed
    virtual void ExecuteShopHint(int /*item_id*/) {}  // this helper was just bought: use it
    virtual void OrientationChanged() {}

private:
    Routine LoadBehindScreen(std::string level_name, std::vector<int> boosters);
};

namespace Levels {

std::vector<Ref<Level>> All();  // those that exist, searches first
Ref<Level> Running();

template <class... Parameters, class... Values>
void Tell(void (Level::*what)(Parameters...), const Values&... values) {
    for (const Ref<Level>& level : All()) {
        if (level) ((*level).*what)(values...);
    }
}

}  // namespace Levels
