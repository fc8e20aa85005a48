// How a level ends: out of moves or time, or won, with fireworks of the moves that are left.
#pragma once

#include "game/match3/view/board_feature.h"

class BoardEnding : public BoardFeature {
public:
    using BoardFeature::BoardFeature;

    void Update();                            // while the level is played
    void Skip();                              // the fireworks
    void Leave();                             // whatever the level was doing
    int Unspent() const { return unspent_; }  // moves or seconds that are still to be seen as rockets

private:
    void RunClock();
    Routine LightFireworks();
    void Win();

    int unspent_ = 0;
    float second_ = 0;  // of a level against time: the share of it that has passed
};
