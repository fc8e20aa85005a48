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
    // high. A list that lies on its side has columns.
    enum class Along { Y, X };
    void Step(Object zone, float row_height, Along along = Along::Y);

    float Get() const { return place_.Get(); }  // the row at the upper edge
    void JumpTo(float row);
    void Go(float rows);                      // gliding
    bool IsClick() const { return !moved_; }  // the finger that just left meant what it touched
    float End() const { return end_; }

    // No frame waits for a picture while the list moves: those of a row that comes may be a frame late.
    bool IsMoving() const { return finger_ >= 0 || place_.IsMoving(); }
    static void NeverWait(Object row);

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
