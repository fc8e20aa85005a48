// Fish below the leaves of a pond. Whoever lifts a leaf without a fish gets a new pond.
#pragma once

#include <array>

#include "game/puzzles/rules/dice.h"

namespace Puzzles {

class Pond {
public:
    static constexpr int kCells = 35, kFishDealt = 4;
    static constexpr int kLeaves = 6, kFish = 3, kThings = 5;  // how many kinds

    struct Cell {
        int leaf = 0, fish = 0, thing = 0;  // numbers of their pictures; 0: there is none
        bool is_lifted = false;
    };

    void Deal(const Dice& dice);
    const Cell& At(int cell) const { return cells_.at(static_cast<size_t>(cell)); }  // 1 to kCells
    bool Lift(int cell);                                                             // false if it can't be
    int FishLeft() const;                                                            // below leaves

private:
    std::array<Cell, kCells + 1> cells_;
};

}  // namespace Puzzles
