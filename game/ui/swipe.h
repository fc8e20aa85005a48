// Swipes that scroll the HUD's columns, carousels and item strips. Each scene has one SwipeManager, which
// watches the fingers; the SwipeZone below a finger names the object to scroll.
#pragma once

#include "engine/scene/component.h"
#include "game/data/controllers.h"

// Interfaces of objects that swipes can scroll. `dt`: the finger's movement since the last call, in pixels.
class SwipedUpDown {
public:
    virtual void OnSwipeUp(float dt) = 0;
    virtual void OnSwipeDown(float dt) = 0;

protected:
    ~SwipedUpDown() = default;
};
class SwipedLeftRight {
public:
    virtual void OnSwipeLeft(float dt) = 0;
    virtual void OnSwipeRight(float dt) = 0;

protected:
    ~SwipedLeftRight() = default;
};

// Passes swipes that begin on this object or its descendants to the components of SignalTarget.
class SwipeZone : public Component {
public:
    Object SignalTarget;  // empty: the zone's own object

    void OnSwipeUp(float dt);
    void OnSwipeDown(float dt);
    void OnSwipeLeft(float dt);
    void OnSwipeRight(float dt);

private:
    Object Target() const { return SignalTarget ? SignalTarget : object; }
};

class SwipeManager : public Component {
public:
    // Last, so that others still see the swipe when the finger lifts.
    static constexpr int kFrameOrder = 2000;

    bool detectSwipeOnlyAfterRelease = false;
    float SWIPE_THRESHOLD = 20;  // pixels

    bool IsInSwiping() const { return is_swiping_; }
    void Update() override;

private:
    void CheckSwipe(int finger);

    Vec2 finger_, last_;  // position now, and at the last scroll
    Ref<SwipeZone> zone_;
    bool is_swiping_ = false;
};

// Tells buttons on a strip to ignore a press that ends a swipe. False if the scene has no manager.
bool IsInSwiping();
