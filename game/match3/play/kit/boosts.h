// The kit's boosts: their buttons, and the effects that finish two of them.
#pragma once

#include "game/match3/play/kit/counters.h"

class M3LevelManager;

// A press arms a boost, and a tap on the board or the next swap uses it; or it chooses one that is laid on the
// board as soon as that comes to rest in play.
class M3BoostIcon : public Component {
public:
    Object boostCount;  // its text
    BoostType type = BoostType::None;
    bool check = false;  // chosen

    void ActivateBoost();
    void InitBoost() { check = false; }

    // ---- For the board: whether the armed one takes this
    static bool TakesTap(int cell);
    static bool TakesSwap();  // a swap that costs no move

    void Update() override;

private:
    void Lay();
    static void SpendArmed();
};

// Templates call these from their clips.
class M3BoostAnimation : public Component {
public:
    int square = -1;  // the cell that it acts on

    void ShowEffect();
    void OnFinished(int type) { Run(Finish(static_cast<BoostType>(type))); }

private:
    Routine Finish(BoostType type);
    void Paint(M3LevelManager& board) const;
};
