// Geometry of whole numbers, so that every answer is exact.
#pragma once

#include <optional>

namespace Puzzles {

struct Place {
    int x = 0, y = 0;

    friend auto operator<=>(Place, Place) = default;
};

// Where `p` lies for somebody who walks from `a` to `b`: 1 is left, -1 right, 0 straight on or behind.
int Side(Place a, Place b, Place p);

// Where the lines ab and cd meet, their ends included. If they lie on each other: the middle of what they
// share.
std::optional<Place> Meet(Place a, Place b, Place c, Place d);

// Two lines that begin together: what they share beyond their beginning, as above.
std::optional<Place> MeetAgain(Place beginning, Place b, Place d);

}  // namespace Puzzles
