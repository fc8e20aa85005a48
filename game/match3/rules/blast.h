// Boards where groups are tapped.
#pragma once

#include <vector>

#include "game/match3/rules/dice.h"
#include "game/match3/rules/grid.h"

namespace Match3 {

// Plain pieces of one colour that touch, the tapped one first. Alone it is no group.
std::vector<int> Group(const Grid& grid, int cell);

// Other fireworks that a firework touches, directly or through others.
std::vector<int> TouchingFireworks(const Grid& grid, int cell);

// What a group leaves in the tapped cell; a view marks its pieces with it. Rockets fly either way.
Kind Leaves(size_t group);

}  // namespace Match3
