// Lines of three and more on boards where pieces are swapped.
#pragma once

#include <vector>

#include "game/match3/rules/dice.h"
#include "game/match3/rules/grid.h"

namespace Match3 {

// Whether a plain piece stands in a line. With `fresh`, the line is made of new pieces alone.
bool InLine(const Grid& grid, int cell, bool fresh = false);
bool HasLine(const Grid& grid);
// Whether a piece would stand in a line in a neighbouring cell.
bool Completes(const Grid& grid, int from, int to);

// The last swap: the piece that was moved stands in `to` now.
struct Swapped {
    int from = -1, to = -1;
};

struct Match {
    std::vector<int> cells;
    int colour = 0;
    int across = 1, down = 1;   // length of its lines
    Kind leaves = Kind::Plain;  // a firework, in the cell `heir`
    int heir = -1;
};

// Lines that cross are one match. A piece may stand in two.
std::vector<Match> FindMatches(const Grid& grid, Swapped swapped, Dice& dice);

}  // namespace Match3
