// Plays what the rules tell: the board is already as it will be, and the player sees how it comes to that.
#pragma once

#include <map>
#include <utility>
#include <vector>

#include "game/match3/rules/happening.h"
#include "game/match3/view/board_feature.h"
#include "game/match3/view/m3_item.h"

class BoardShow : public BoardFeature {
public:
    using BoardFeature::BoardFeature;

    Routine Act();  // lets the board act until it rests
    // What the board does by itself, one thing at a time: it takes no moves until this ends.
    void Begin(Routine act) { acts_ = Run(std::move(act)); }
    void Stop() { acts_.Stop(); }
    bool IsActing() const { return static_cast<bool>(acts_); }

    void Turn(const Match3::Happening& turned);
    // Everything plain runs together in the middle, and comes out as something else.
    Routine Mix(std::vector<Match3::Happening> mixed);

private:
    Routine Play(std::vector<Match3::Happening> cycle, bool first);
    float Hesitate(const Match3::Happening& next);  // before something heavy goes off; in seconds
    void Show(const Match3::Happening& one, double at);
    void Gone(const Match3::Happening& one);
    void Greet(Match3::Kind kind);  // what a match has left
    void Born(const Match3::Happening& one);
    void Hit(const Match3::Happening& one);
    void Fall(const Match3::Happening& one, double at);
    void Grow(const Match3::Happening& one);
    void Count(const Match3::Happening& one);
    Routine Join(Match3::Happening one);
    Routine Draw(Match3::Happening one);
    Routine ComeOut(int id);  // of a gift
    void FindHeirs(const std::vector<Match3::Happening>& cycle);
    Routine Merge(Object piece, int heir);
    Routine Move(std::vector<Ref<M3Item>> pieces, std::vector<Vec2> to, float lasts);
    bool SomethingFalls() const;

    RunningRoutine acts_;
    std::map<int, int> heirs_;  // matched cells, with the one where the match leaves a firework
    int opened_ = -1;           // the last gift
    bool joined_ = false;       // two fireworks, in this cycle
    Vec2 seen_last_;            // the last piece that left
    int met_colour_ = 0;        // of the one that came to the other
};
