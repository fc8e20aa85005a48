// How a list moves: it follows the finger one to one, glides on when it is let go, and comes to rest on a
// whole row or at its end. A press on a moving list stops it, and is no click.
#pragma once

#include "engine/scene/object.h"
#include "game/data/springs.h"

class RowScroll {
public:
    RowScroll();

    void SetContent(float rows, float visible);
    // Looks at fingers and wheel. `zone` is what can be touched, a row of it so many units of the canvas
    // high.
    void Step(Object zone, float row_height);

    float Get() const { return place_.Get(); }  // the row at the upper edge
    void JumpTo(float row);
    bool IsClick() const { return !moved_; }  // the finger that just left meant what it touched
    float End() const { return end_; }

private:
    void Follow(float rows, float seconds);
    void Let();
    float Settled(float row) const;

    GameCoreData::t_spring place_;
    float end_ = 0, speed_ = 0;
    int finger_ = -1;  // the one that holds it
    float way_ = 0;    // that it went, in pixels
    bool moved_ = false;
};
