// Where new pieces come from: level letters, the drop sequence, and chance.
#pragma once

#include <array>

#include "game/match3/rules/dice.h"
#include "game/match3/rules/level_text.h"

namespace Match3 {

class Supply {
public:
    // Without drops every new piece is left to chance.
    Supply(const Level& level, const Drops* drops) : level_(&level), drops_(drops) {}

    bool blind = false;  // new pieces match nothing: a player who thinks ahead doesn't know them
    int renewed = 0;     // pieces that would have made a line by themselves

    Piece Special(Kind kind, int colour = 0);
    // What a letter of a level names; `*` and others leave the piece without a colour.
    Piece Named(char letter);
    // The next one for a column.
    Piece Next(int col);
    // Gives the piece a colour that its neighbours don't have, if there is one and it needs one.
    void Colour(Grid& grid, int cell, Dice& dice);
    // The same for one that just came, which may also bring seconds.
    void Welcome(Grid& grid, int cell, Dice& dice);
    // Gives plain pieces that can move other colours, and leaves no line.
    void Mix(Grid& grid, Dice& dice);

    // Lines made of new pieces alone get other colours, since nobody earned them. With `all`, every piece that
    // can move may.
    void BreakLines(Grid& grid, Dice& dice, bool all = false);

private:
    static constexpr int8_t kOpen = -1;  // the colour is still to be chosen

    const Level* level_;
    const Drops* drops_;
    std::array<uint16_t, kLongest> fallen_{};
    int last_id_ = 0;
};

}  // namespace Match3
