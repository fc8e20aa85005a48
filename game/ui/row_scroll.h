// How a list moves that is longer than its window, whether it stands or lies: it follows the finger, glides on
// when it is let go, and comes to rest on a whole row or at its end. Past an end it yields a little. A press
// that moves or stops it is taken away from whatever button lies there.
#pragma once

#include "engine/scene/object.h"
#include "game/data/springs.h"

class RowScroll {
public:
    explicit RowScroll(float stiffness = 60) { place_.SetParams(stiffness); }

    void SetContent(float rows, float visible);

    // Every frame; true: it moved. Either it looks at fingers and wheel itself: `zone` is what can be touched,
    // a row of it so many units of the canvas high. A list that lies on its side has columns.
    enum class Along { Y, X };
    bool Step(Object zone, float row_height, Along along = Along::Y);
    // Or its owner hears of swipes and passes them on.
    bool Step();
    void Swipe(float pixels);

    void Go(float rows) { GoTo(place_.GetGoal() + rows); }  // gliding, to the nearest whole one
    void GoTo(float row);
    void JumpTo(float row);

    float Get() const { return place_.Get(); }  // the row at the upper edge
    float GetGoal() const { return place_.GetGoal(); }
    float End() const { return end_; }  // as far as it goes; 0: all rows can be seen
    bool CanGoBack() const { return place_.GetGoal() >= 0.5f; }
    bool CanGoOn() const { return place_.GetGoal() <= end_ - 0.5f; }

    // Where a row stands, when they are `pitch` apart and the first one that can be seen stands at `first`. Few
    // rows stand around 0.
    float PlaceOf(int row, float pitch, float first) const;

    // No frame waits for a picture while the list moves: those of a row that comes may be a frame late.
    bool IsMoving() const { return finger_ >= 0 || place_.IsMoving(); }
    static void NeverWait(Object row);

private:
    void Follow(float rows, float seconds);
    void Let();
    void Drag();
    float Settled(float row) const;

    GameCoreData::t_spring place_;
    float rows_ = 0, end_ = 0, speed_ = 0;
    int finger_ = -1;  // the one that holds it
    float way_ = 0;    // that it went, in pixels
    bool is_dragged_ = false, is_swiped_ = false;
};
