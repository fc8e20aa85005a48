// Something that was thrown. It flies in a space of its own, bounces on the floor there, and is seen from
// above, at an angle.
#pragma once

#include "engine/base/types.h"

class Thrown {
public:
    // So that it goes this way on the screen; a speed of 1 is an ordinary throw.
    static Thrown Towards(float angle, float speed);

    void Fall(float seconds, float weight, float drag_at_floor);
    Vec2 Way() const;  // on the screen, from where it was thrown
    float Size() const { return 1 + 0.005f * p_.y; }

private:
    struct Point {
        float x = 0, y = 0, z = 0;  // y is up
    };
    Point p_, v_;
};
