// Simulated players: they tell how hard a level is.
#pragma once

#include "game/match3/rules/moves.h"

namespace Match3 {

// A simple player overlooks half of the moves and all that they set off. A clever one minds obstacles and
// saves fireworks, but doesn't know either what will fall in.
enum class Player { Simple, Clever };

// The move that leaves the least to do; nothing when there is none.
std::optional<Move> Choose(const Board& board, Player player, Dice& dice);

constexpr int kSecondsForAMove = 4;  // on levels with a clock

// The moves or seconds that a player needs to win; three times the limit and more means never.
int PlayToTheEnd(const Level& level, const Drops* drops, Player player, uint64_t seed);

}  // namespace Match3
