// What lies around a board: it may forbid a move, and hears what became of it. M3Manager is one. The board
// finds it on its own object; without one, a board plays by itself.
//
// A cell is its number: column + row * columns, row 0 at the top.
#pragma once

class M3Host {
public:
    virtual ~M3Host() = default;

    // ---- Asked. Lessons, the opening and armed boosters say no.
    virtual bool MaySwap(int /*from*/, int /*to*/) const { return true; }
    virtual bool MayTap(int /*cell*/) const { return true; }   // to select a piece, or to burst a group
    virtual bool MayFire(int /*cell*/) const { return true; }  // a special piece, by a double tap
    virtual bool MayHint() const { return true; }              // shake the pieces of a possible move
    virtual bool IsPaused() const { return false; }            // a window covers the board
    virtual bool IsAiming() const { return false; }            // a booster waits for a cell: pieces swing
    virtual bool TakesTap(int /*cell*/) { return false; }      // an armed booster was used on the cell

    // ---- Told
    virtual void OnDestroyed(int /*cell*/) {}       // its piece begins to go, whatever the reason
    virtual void OnMove() {}                        // a move was spent, or a second
    virtual void OnGoalUnit(int /*still_open*/) {}  // one unit was collected; so many were open before
    virtual void OnResource() {}                    // enough of the level's resource: one more of it drops
    virtual void OnNextField() {}                   // the next of several fields is in play
    virtual void OnOutOfMoves() {}                  // nothing acts any more, and the goals are open
    virtual void OnFireworks(bool /*begin*/) {}     // what is left of the moves goes off; they can be skipped
    virtual void OnWon() {}
};
