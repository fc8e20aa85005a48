// Pieces fall and new ones come in; where nothing reaches from above, pieces roll down sideways.
#pragma once

#include <vector>

#include "game/match3/rules/happening.h"
#include "game/match3/rules/supply.h"

namespace Match3 {

class Falling {
public:
    Falling(Grid& grid, Supply& supply, bool rolls);

    // Lets pieces come to rest, or roll until there is a line. The answer is how many milliseconds that takes.
    int Run(Dice& dice, int at, std::vector<Happening>& told);

private:
    struct Way {
        int lands = 0;  // when the piece in the cell can go on, in rows fallen
        int last = -1;  // its last happening
    };

    bool CanFall(int cell) const;
    void Fall();
    void Enter();
    bool Roll();
    void Welcome(Dice& dice);
    int Lasts() const;
    void Move(int from, int to, int rows);

    Grid& grid_;
    Supply& supply_;
    bool rolls_;
    int waits_ = 0;           // milliseconds until the present fall begins: pieces roll once all have landed
    int now_ = 0, ends_ = 0;  // in rows that the board has fallen since
    std::vector<int> below_;  // the next cell down that is no hole
    std::vector<Way> ways_;   // for each cell
    std::vector<Happening> falls_;
    std::vector<int> before_;  // the happening of the same piece before each fall
};

}  // namespace Match3
