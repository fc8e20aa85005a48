#include "game/match3/rules/moves.h"

#include <algorithm>

#include "game/match3/rules/blast.h"

namespace Match3 {
namespace {

// Calls `found` for each swap until it answers true.
template <typename Found>
bool EachSwap(const Board& board, Found found) {
    const Grid& grid = board.Cells();
    for (int cell = 0; cell < grid.Size(); cell++) {
        for (const int next : {grid.Next(cell, 1, 0), grid.Next(cell, 0, 1)}) {
            if (next >= 0 && board.CanSwap(cell, next) && found(Move{cell, next})) return true;
        }
    }
    return false;
}

}  // namespace

std::vector<Move> Moves(const Board& board) {
    std::vector<Move> moves;
    const Grid& grid = board.Cells();
    std::vector<bool> seen(grid.cells.size());  // a group is one move
    for (int cell = 0; cell < grid.Size(); cell++) {
        if (seen[cell] || !board.CanTap(cell)) continue;
        moves.push_back({cell, cell});
        if (grid[cell].piece.IsSpecial()) continue;
        for (const int member : Group(grid, cell)) seen[member] = true;
    }
    EachSwap(board, [&](Move move) { return moves.push_back(move), false; });
    return moves;
}

bool HasMove(const Board& board) {
    for (int cell = 0; cell < board.Cells().Size(); cell++) {
        if (board.CanTap(cell)) return true;
    }
    return EachSwap(board, [](Move) { return true; });
}

bool Play(Board& board, Move move) {
    return move.from == move.to ? board.Tap(move.to) : board.Swap(move.from, move.to);
}

std::optional<Move> Hint(const Board& board) {
    const Grid& grid = board.Cells();
    std::optional<Move> hint;
    EachSwap(board, [&](Move move) {
        for (const Move way : {move, Move{move.to, move.from}}) {
            if (!Completes(grid, way.from, way.to)) continue;
            if (!hint) hint = way;
            if (board.goals.left[0] > 0 && board.goals.things[0] == grid[way.from].piece.colour + 1)
                return hint = way, true;
        }
        return false;
    });
    return hint;
}

}  // namespace Match3
