// For testers: wins or ends a level, plays another one, changes the board, or lets it play by itself to tell how
// many moves it needs.
#pragma once

#include <utility>
#include <vector>

#include "engine/template/forms.h"
#include "game/match3/rules/dice.h"
#include "game/match3/rules/grid.h"

class M3Manager;

class M3DevTools : public Component {
public:
    static constexpr int kFrameOrder = 71;  // after M3Manager

    void BtnDebugSolve();  // with all that this level drops
    void BtnDebugFail();   // the next move is the last one
    void BtnDebugSwitchLevel();
    void BtnDebugRegenFall();  // other pieces fall from now on
    void BtnDebugBot() { PlayByItself(is_bot_on_ ? 0 : kRuns); }
    template <int Mode>
    void SwitchEdit() {
        mode_ = Mode;
    }
    template <int Mode>
    void SwitchUnEdit() {
        if (mode_ == Mode) mode_ = 0;
    }
    bool TakesTap(int cell);  // changes the cell, if one of the five modes is on

    // ---- The bot
    void PlayByItself(int runs);  // of each level, with one drop sequence after the other; 0: no more
    bool IsBotOn() const { return is_bot_on_; }

    void Update() override;
    void OnDestroy() override;

private:
    static constexpr int kRuns = 32;

    M3Manager& Game() const;
    int NextDrops() const;  // of the same level
    void MakeMove();
    void Won();
    void SaveRuns() const;
    void ShowButtons();
    void ShowRuns() const;
    static Match3::Cell Changed(Match3::Cell cell, int mode, int& cover);

    int mode_ = 0, cover_ = 0, shown_level_ = 0;
    bool is_bot_on_ = false;
    bool has_buttons_ = true;                  // as the template comes
    int runs_ = 0;                             // that each level gets
    std::vector<std::pair<int, int>> output_;  // moves and finds of each
    Match3::Dice mind_;
};
