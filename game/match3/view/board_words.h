// Words that are called out over the board. They lie in the HUD, and hide again.
#pragma once

#include <string_view>

#include "game/match3/view/board_feature.h"

class BoardWords : public BoardFeature {
public:
    using BoardFeature::BoardFeature;

    void Praise();  // beside the board: the player goes on
    void NoMoreMatches() { Run(Call("NoMoreMatches")); }
    void Complete(bool on);  // with fireworks around the board, until it is off

private:
    Routine Call(std::string_view word);
    void PutBeside(std::string_view word) const;
    void Set(std::string_view word, bool on) const;
};
