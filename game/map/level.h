// A level that covers the map: a search, a board, a puzzle. The windows around a level (pause, leaving, loss,
// win, time over) don't know which kind runs; they tell all of them, and the one that runs acts.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

class Level : public Component {
public:
    virtual bool IsInLevel() const = 0;  // from its loading screen until the map is back
    virtual int ID() const = 0;          // its place, 0 while none runs
    // Nothing of the map can be seen, nor will be within a second: its pictures may leave the memory.
    virtual bool CoversMap() const { return false; }

    // ---- Begin: the loading screen comes, then the level itself loads behind it
    void Launch(std::string_view level_name, const std::vector<int>& boosters);
    virtual void BtnPreLoad(std::string_view /*level_name*/) {}
    virtual void BtnLoad(std::string_view /*level_name*/, const std::vector<int>& /*boosters*/) {}
    virtual bool IsBtnClosePresent() const { return true; }  // false: a lesson that nobody leaves

    virtual void BtnPause() {}
    virtual void BtnResume() {}
    virtual void BtnCloseHO() {}  // asks whether to leave
    virtual void BtnExitCancel() {}
    virtual void BtnExitSure() {}
    virtual void BtnCloseLoss() {}
    virtual void BtnRetry() { BtnCloseLoss(); }
    virtual void BtnWinOK() {}
    virtual void BtnLevelUpOK() {}
    virtual void AppPauseRequest() {}                 // the player looks elsewhere
    virtual void ShopHintClose() {}                   // the quick shop for helpers was left
    virtual void UpdateHintData() {}                  // the stock of helpers has changed
    virtual void ExecuteShopHint(int /*item_id*/) {}  // this one was just bought: use it
    virtual void OrientationChanged() {}

private:
    Routine LoadBehindScreen(std::string level_name, std::vector<int> boosters);
};

namespace Levels {

std::vector<Ref<Level>> All();  // those that are there, searches first
Ref<Level> Running();

template <class... Parameters, class... Values>
void Tell(void (Level::*what)(Parameters...), const Values&... values) {
    for (const Ref<Level>& level : All()) {
        if (level) ((*level).*what)(values...);
    }
}

}  // namespace Levels
