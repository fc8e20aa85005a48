// The camera's way to a film: straight on as closely as it looked before, then closer or further away over the
// last part, early enough that the map's edge never holds it up. It sets out and arrives gently.
#pragma once

#include <vector>

#include "game/map/map_view.h"

class MapFlight {
public:
    struct Look {
        Vec2 center;
        float scale = 1;  // raw
    };
    MapFlight(const MapView& view, int OID, Look from, Look to);  // OID: 0 landscape, 1 portrait

    float Duration() const;      // seconds
    Look At(float share) const;  // of the duration

    struct Sample {
        float distance, scale;
    };
    const std::vector<Sample>& Samples() const { return samples_; }  // evenly timed

private:
    Vec2 from_, direction_;
    std::vector<Sample> samples_;
};
