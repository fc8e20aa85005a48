// The briefing before a search: what it costs and pays, what may be found, how it is played; and its start.
//
//   wnd_ho_start.cpp      opening, buttons, the start
//   briefing_content.cpp  what may be found, and what helps
//   briefing_widgets.cpp  what the player sees of it
//   briefing_lessons.cpp  what is explained once
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/game_modes.h"
#include "game/data/locations.h"
#include "game/ui/rect_widgets.h"
#include "game/ui/row_scroll.h"
#include "game/ui/swipe.h"
#include "game/windows/window.h"

class WndHOStart : public Window, public SwipedLeftRight {
public:
    void WndOpen(std::string_view level_name, bool immediate, const std::vector<int>& boosters);

    void BtnClose() override;
    void BtnLoad();
    void BtnInfo();
    void BtnChangeMode();
    void BtnRewardRndLeft() { strip_.Go(-1); }
    void BtnRewardRndRight() { strip_.Go(1); }
    void OnSwipeLeft(float way) override { strip_.Swipe(way); }
    void OnSwipeRight(float way) override { strip_.Swipe(-way); }
    void BtnActiveBooster(int slot);
    void BtnBoosterClick(int slot);
    void BtnBoosterFlagClick(int slot);
    void ExecuteShopHint(int item_id);  // it was just bought
    void BtnBoosterRemoveAnomalyUse();
    void BtnBoosterRemoveAnomalyBuy();
    void BtnCheatMode();
    void BtnCheatPlus() { CheatPass(1); }
    void BtnCheatMinus() { CheatPass(-1); }

private:
    using t_reshoIDCNT = GameCoreData::t_reshoIDCNT;
    using HOAnomalyType = GameCoreData::HOAnomalyType;
    static constexpr size_t kDrops = 30, kBonuses = 4;
    static bool IsOfFaction(int item_id) { return item_id >= 5101 && item_id <= 5106; }

    void BackKey() override;
    void EachFrame() override;
    void OnShown() override;
    void OnClosed() override;
    void CheatPass(int more);

    // ---- The start
    int GetReqAddon(int item_id, int item_cnt) const;  // what anomalies add, and running bonuses take off
    int Cost(const t_reshoIDCNT& need) const { return need.count + GetReqAddon(need.ID, need.count); }
    bool LocationIsFaction() const;  // it asks for a faction's own keys
    void BtnLoadLo();
    void ShowShortage(const t_reshoIDCNT& need) const;

    // ---- What may be found, and what helps
    void FillDrops();
    void FillBoosters();
    void UpdateActiveBoosterList();
    bool IsLikelier(int item_id) const;  // thanks to a bonus or a booster
    bool IsOffered(int slot) const;
    void Choose(int booster);
    int AnomalyItem() const;  // what drives it out
    int AnomalyPrice() const;
    bool IsRemovalFree() const;  // the first time
    void RemoveAnomaly();
    bool IfGameModeCanBeChanged() const;

    // ---- Widgets
    void UpdateWidgets() override;
    void ShowBlocks() const;
    void LayBlocks(bool upright) const;
    void ShowDrops() const;
    void ShowBoosters() const;
    void LayFrame() const;
    void ShowAnomaly() const;
    void ShowBonuses() const;
    void StepBonuses();  // their clocks
    std::string CostText(const t_reshoIDCNT& need) const;
    void LayDrops();

    // ---- Lessons
    Routine Teach();  // the one that is due
    Routine AboutBoosters();
    Routine AboutAnomaly();
    Routine AboutRemoval();
    Routine AboutFaction();
    Routine AboutMode();
    bool IsFirstPlays() const;  // no way back: the first evening goes on
    bool IsInHOBriefTutorial() const;
    bool IsModeLessonDue() const;
    void RaiseBoosters(bool raised) const;  // above the pointer's dark

    const FormObject picture_{*this, "widgets/Main/title_back/image"}, title_{*this, "widgets/Main/Title_LR"},
        text_{*this, "widgets/Desc/text"}, regime_{*this, "widgets/regime_icon"},
        change_{*this, "widgets/Button_ChangeGameMode"},
        close_{*this, "widgets/Main/frame/RIGHT/button_close"},
        arrow_{*this, "widgets/Button/Normal/L/tutorial_arrow"},
        pass_{*this, "widgets/Main/back_for_level/text"}, rank_{*this, "widgets/Main/LevelType_back"},
        progress_{*this, "widgets/Main/progress"}, requirement_{*this, "widgets/Requirement"},
        reward_{*this, "widgets/Reward"}, drops_row_{*this, "widgets/RewardRnd/icons"},
        left_{*this, "widgets/arrow_L"}, right_{*this, "widgets/arrow_R"},
        anomaly_{*this, "widgets/BriefBoosterAnomaly"}, bonuses_row_{*this, "TOP_PANEL/widgets"},
        back_{*this, "widgets/back"}, rim_{*this, "widgets/Main/rim"}, play_{*this, "widgets/Button"},
        widgets_{*this, "widgets"};

    std::string level_name_;
    int location_ = 0, pass_id_ = 1;
    const GameCoreData::t_reshoitem* place_ = nullptr;
    HOAnomalyType anomaly_type_ = HOAnomalyType::None;
    std::vector<t_reshoIDCNT> costs_, pays_, drops_;
    std::vector<int> boosters_, chosen_;  // offered, and chosen
    std::vector<int> bonuses_;
    bool more_scenery_ = false, more_tools_ = false;
    RowScroll strip_{100};  // of what may be found
    RunningRoutine lesson_;
    bool mad_clocks_lesson_ = false;  // its last step is to play
};
