// What happened on a board in one cycle, in the order in which it should be seen. A view needs no rule:
//
//     if (!board.Swap(from, to)) co_return Refuse(from, to);
//     while (!board.Rests()) {
//         const std::vector<Happening> cycle = board.Cycle(dice);  // the board is already as it will be
//         const double start = Time::Game();
//         for (const Happening& one : cycle) {
//             while (Time::Game() < start + one.at / 1000.0) co_await next_frame();
//             Show(one);  // a switch over one.what; objects are found by one.piece.id
//         }
//         while (SomethingMoves()) co_await next_frame();
//     }
//
// All falls are told at once. The board begins to fall `waits` later; a piece sets off when the board has
// fallen `late` rows, and falls `rows`. So its way from cell to cell is done to this share:
//
//     clamp((RowsFallen(seconds since at + waits) - late) / rows, 0, 1)
//
// A piece that rolls down sideways has several falls, one after the other.
#pragma once

#include <cmath>

#include "game/match3/rules/grid.h"

namespace Match3 {

enum class What : uint8_t {
    Gone,     // the piece left `cell`; `cause` tells why
    Joined,   // the piece went from `from` into the one in `cell` and is gone: two fireworks act together
    Drawn,    // a group draws together before it leaves a firework: the piece goes from `from` towards `cell`
    Hit,      // `cover` of `cell` was hit and needs `left` more hits; None: a copper plate, `left` remain.
              // A kit: piece.colour is what it took. A hat stays whatever `left` says
    Turned,   // the piece became what it is now
    Born,     // a piece appeared in `cell`, out of a match or a gift
    Sweep,    // a rocket flies from `cell` both ways, `across` or upright, a cell each kCellTime
    Blast,    // an explosion around `cell`, `reach` cells wide to each side
    Spark,    // a sceptre's spark flies `from` it to `cell`; what it strikes bursts `lasts` later
    Storm,    // two sceptres clear the board from the column of `cell` outwards
    Fell,     // the piece fell or rolled `from` there to `cell`
    Entered,  // a new piece came from one row above `from` and fell to `cell`
    Counted,  // for the goal in `slot`, of which `left` remain; it flies from `cell`
    Earned,   // a piece of the level's resource flies from `cell`
    Seconds,  // a piece in `cell` brought kSecondsBrought
    Grew,     // ink covered `cell`, and took the piece if there was one and no copper below it
    Shuffled,  // the piece in `cell` has another colour
    NextField  // the board holds the level's next field now: build it anew
};

enum class Cause : uint8_t {
    None,
    Match,     // a line
    Group,     // a tap on a board of groups
    Firework,  // it went off itself
    Rocket,
    Keg,
    Sceptre,
    Storm,
    Tool,  // a booster
    Exit   // an owl or a kettle was brought home
};

constexpr int kCellTime = 62;  // milliseconds in which a rocket flies over a cell
constexpr int kSecondsBrought = 5;

struct Happening {
    What what{};
    Cause cause = Cause::None;
    Cover cover = Cover::None;
    bool across = false;
    int8_t step = 0;  // how many cycles of this move had matches, with this one
    int8_t slot = 0, reach = 0;
    int at = 0;     // milliseconds since the cycle began
    int lasts = 0;  // milliseconds
    int cell = -1, from = -1;
    int left = 0;
    int waits = 0, late = 0, rows = 0;  // of a fall: milliseconds, then rows
    Piece piece;                        // as it is now, or was when it went
};

// Everything that falls gets faster together.
inline float RowsFallen(float seconds) { return seconds < 0 ? 0 : seconds * (5 + 60 * seconds); }
inline float SecondsToFall(float rows) { return (std::sqrt(25 + 240 * rows) - 5) / 120; }

}  // namespace Match3
