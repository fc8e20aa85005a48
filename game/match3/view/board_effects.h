// What flashes, flies and bursts on the board. Nothing here decides what is hit: the rules have done that.
#pragma once

#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "game/match3/rules/happening.h"
#include "game/match3/view/board_feature.h"
#include "game/match3/view/m3_item.h"

class BoardEffects : public BoardFeature {
public:
    using BoardFeature::BoardFeature;

    void Clear();
    Object Put(std::string_view path, int cell, float lasts = 2);  // in front of the pieces

    // ---- Of fireworks
    void Rocket(int cell, bool across);
    void PassBy(Vec2 rocket);          // pieces beside it make room
    void Blast(int cell, int reach);   // cells to each side
    void Push(int cell, float force);  // pieces around it, less with their distance
    void Spark(const Match3::Happening& spark) { Run(FlySpark(spark)); }
    void EndSceptre(Ref<M3Item> sceptre);
    void Storm(const Match3::Happening& storm, int other_colour);

    void MixAll();  // pieces run together in the middle and come out again

    // ---- Called by pieces
    void Landed(const M3Item& item);
    void Gone(const M3Item& item);

    // Somebody holds one while something flies or waits that can still change the game's end.
    using InFlight = std::shared_ptr<void>;
    InFlight SetOff() { return in_flight_; }
    bool IsQuiet() const { return in_flight_.use_count() == 1; }

private:
    void Burst(const M3Item& item);
    Routine HideBurst(Object burst);
    Routine KickLater(float late);
    Routine FlySpark(Match3::Happening spark);
    Routine WorkSceptre(int cell, int colour, float lasts);

    InFlight in_flight_ = std::make_shared<int>();
    std::vector<Object> bursts_;      // kept for the next ones
    double wide_blast_ = -1;          // when the last one went off
    std::map<int, Object> sceptres_;  // at work, by their cell
};
