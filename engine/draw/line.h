// A smooth band along some points: a way on a map, a rope, or the trail behind something that moves.
#pragma once

#include <vector>

#include "engine/draw/picture.h"
#include "engine/scene/visual.h"

class Line : public Visual {
public:
    std::vector<Vec2> points;  // in the object's frame, the tail first
    float width = 20;          // in units
    float tail = 0;            // the share of its length that thins and fades at the tail
    float trail = 0;           // seconds: it then follows the object instead of the points
    Picture picture = Picture::Find("soft_disc");  // its halves are the ends, its middle stretches

    void OnEnable() override { past_.clear(); }
    Vec2 ArtSize(float) const override { return {}; }
    float Reach() const override { return 1e6f; }
    void Draw(Painter& painter, const Placed& placed) const override;

private:
    struct Past {  // where the object was on the canvas
        double time;
        Vec2 place;
    };
    void Follow(const Placed& placed) const;

    mutable std::vector<Past> past_;
    mutable std::vector<Vec2> way_;  // on the canvas
};
