// The rules of a board. Whatever a player does sets something off; then `Cycle` lets the board act until it
// rests, and tells what happened. How a view plays that: game/match3/rules/happening.h.
#pragma once

#include <vector>

#include "game/match3/rules/matches.h"
#include "game/match3/rules/specials.h"

namespace Match3 {

// Boosters that hit the board. Their times fit the clips.
enum class Tool : uint8_t {
    Pistol,  // one cell, half a second after the tap
    Hammer,  // the same, later
    Keg,     // the cells around, too
    Wheel,   // a row, from the left
    Anvil,   // a column, from above
    Top      // the piece becomes a sceptre and goes off
};

// Milliseconds until a wheel or an anvil hits the first cell, and from each to the next.
constexpr int kSweepArrives = 430, kSweepsCell = 54;

class Board {
public:
    // The level and its drops stay with the caller for as long as the board lives. Without drops, new pieces
    // are left to chance.
    Board(const Level& level, const Drops* drops, Dice& dice);

    const Grid& Cells() const { return grid_; }
    const Level& GetLevel() const { return *level_; }
    int Field() const { return field_; }
    int Step() const { return step_; }               // how many cycles of this move had matches
    int Renewed() const { return supply_.renewed; }  // pieces that got another colour, to make no line
    Goals goals;

    // What a player can do while the board rests. False: it does nothing and costs nothing.
    bool Swap(int from, int to);
    bool Tap(int cell);  // sets a firework off; where groups are tapped, takes the group
    bool Use(Tool tool, int cell);
    bool CanSwap(int from, int to) const;
    bool CanTap(int cell) const;

    bool Rests() const { return !stirred_; }
    std::vector<Happening> Cycle(Dice& dice);

    // The move is over and the level, too. Ask while the board rests.
    bool IsLost() const { return Rests() && goals.limit < 1 && !goals.IsWon(); }

    // Plain pieces change their colours until there is a move; if there is no other way, one becomes a rocket.
    std::vector<Happening> Shuffle(Dice& dice);
    // Cells whose plain piece can become a firework, and a piece that does, without going off.
    std::vector<int> PlainCells() const;
    Happening Turn(int cell, Kind kind);

    // The closing fireworks: what is left of the limit becomes rockets, then one firework after the other goes
    // off. `Light` answers false when there is none.
    std::vector<Happening> LayRockets(Dice& dice);
    bool Light();

    // For developers: another content for this cell. If that leaves it empty, it gets what it held.
    void Put(int cell, const Cell& content);

    // For players who think ahead: a copy whose new pieces match nothing.
    Board Imagined() const;

private:
    void EnterField(Dice& dice);
    bool IsFieldDone() const;
    std::vector<int> Leaving() const;
    void Stir(bool move);
    void AddMatch(Blows& blows, const Match& match);
    void AddTapped(Blows& blows, Dice& dice, std::vector<Happening>& told);
    void Rest(Dice& dice, int at, std::vector<Happening>& told);
    void TellPlain(int at, std::vector<Happening>& told) const;
    void SpreadInk(int at, std::vector<Happening>& told);

    const Level* level_;
    Grid grid_;
    Supply supply_;
    int field_ = 0, step_ = 0, cycles_ = 0;
    bool stirred_ = false, ink_waits_ = true;
    Swapped swapped_;  // waits for the next cycle, like these:
    int tapped_ = -1;
    std::vector<Blow> set_off_;
};

}  // namespace Match3
