// What a level asks for, what it allows, and what has been reached.
#pragma once

#include <array>

#include "game/match3/rules/level_text.h"

namespace Match3 {

constexpr int kPiecePoints = 10, kCoverPoints = 100;

// Whether the cell still has something to collect for a goal. Plain pieces and what hats give never end.
bool Holds(const Cell& cell, int thing);

struct Goals {
    explicit Goals(const Level& level);

    Target target;
    bool blast, timed;
    int limit;  // moves or seconds left
    int score = 0;
    std::array<int, 3> things, left;  // what each slot counts, and how many are still to come
    std::array<int, 3> stars_at;

    bool IsMet() const;
    bool IsWon() const;  // the first star is part of winning, but not where groups are tapped
    int Stars() const;
    int Open() const;  // units still to collect
    void Spend() { limit -= limit > 0; }
};

}  // namespace Match3
