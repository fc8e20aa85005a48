// Something to wait for in a routine, like those in routine.h: an animation.
//
//     co_await animate(0.5f, [&](float share) { piece.SetPosition(from + way * share); });
#pragma once

#include <algorithm>

#include "engine/base/time.h"
#include "engine/scene/routine.h"

// Calls `move` every frame, starting with this one, with the elapsed share of the duration, up to 1.
template <class Move>
RoutineWait animate(float game_seconds, Move move) {
    const auto step = [move, game_seconds, start = Time::Game()] {
        const float passed = static_cast<float>(Time::Game() - start) + Time::Frame();
        const float share = std::min(passed / game_seconds, 1.0f);
        move(share);
        return share >= 1;
    };
    return until(step);
}
