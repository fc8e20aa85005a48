// What fireworks do, alone and in pairs, and what becomes of the cells that they reach.
#pragma once

#include <vector>

#include "game/match3/rules/goals.h"
#include "game/match3/rules/happening.h"
#include "game/match3/rules/supply.h"

namespace Match3 {

// What two pieces do that a player brings together.
enum class Pair : uint8_t {
    None,     // only a line can make this a move
    Alone,    // the firework goes off, the other piece takes no part
    Cross,    // a row and a column
    Broad,    // three rows, then three columns, or the other way round
    Wide,     // both kegs reach two cells far
    Rockets,  // the sceptre's colour turns into rockets that go off
    Kegs,     // the same with kegs
    Storm     // the whole board, column by column
};

// The table of pairs. The order of the two doesn't matter.
Pair PairOf(Kind a, Kind b);

// One thing that happens to a cell at its time.
struct Blow {
    enum Act : uint8_t {
        Strike,   // an explosion reaches it
        Chip,     // only what covers it, or its copper, is hit
        Matched,  // its piece leaves, and hits what lies beside it
        Fire,     // its firework goes off
        Line,     // a rocket starts here, of `kind`
        Burst,    // an explosion spreads `reach` cells to each side
        Spark,    // a sceptre's spark of `colour` bursts, and leaves `kind`
        Spent,    // a sceptre has done its work
        Home,     // an owl or a kettle leaves
        Birth     // a piece appears
    };
    Act act;
    int cell;
    int at = 0;
    Cause cause = Cause::None;
    Kind kind = Kind::Plain;
    int colour = 0, reach = 0;
    int order = 0;  // of blows at the same time
};

// Lets all blows of a cycle act in the order of their time, and tells what happens.
class Blows {
public:
    Blows(Grid& grid, Goals& goals, Supply& supply, const Level& level, Dice& dice,
          std::vector<Happening>& told)
        : grid_(grid), goals_(goals), supply_(supply), level_(level), dice_(dice), told_(told) {}

    void Add(Blow blow);
    // Two fireworks were swapped: the moved one is in `cell` now.
    void Swapped(int cell, int other);
    // Fireworks that touch join the tapped one.
    void Collapse(int cell, std::vector<int> others);
    int Run();  // answers when the last one was over

    int step = 0;  // how many cycles of this move had matches
    bool ink_hit = false;

private:
    void Act(const Blow& blow);
    void Strike(const Blow& blow);
    void TakeMatched(const Blow& blow);
    void Fire(const Blow& blow);
    int FireSceptre(int cell, Kind leaves);  // answers when its sparks burst
    void StartLine(int cell, bool across);
    void StartLines(int cell, bool across, int at);
    void Burst(int cell, int reach, Cause cause);
    void EndSpark(const Blow& blow);
    void Storm(int cell);
    void Join(int other, int cell);
    void Perform(Pair pair, int cell, Kind rocket);

    void Take(int cell, Cause cause, bool scores = true);
    void Chip(int cell);
    void Open(int cell);
    void Feed(int cell, int colour);
    void Count(int thing, int cell, const Piece& piece = {});
    Happening& Tell(What what, int cell);

    Grid& grid_;
    Goals& goals_;
    Supply& supply_;
    const Level& level_;
    Dice& dice_;
    std::vector<Happening>& told_;
    std::vector<Blow> waiting_;  // a heap
    int now_ = 0, added_ = 0;
};

}  // namespace Match3
