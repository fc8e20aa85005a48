// Swipes over whatever scrolls: the HUD's columns, carousels, strips of found items. The scene's one manager
// watches the fingers, a zone says whose strip lies under them, and that one moves.
#pragma once

#include "engine/scene/component.h"
#include "game/data/controllers.h"

// Who can be moved by swipes, along one axis or both. `dt`: the finger's way since the last call, in pixels.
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

// Swipes that begin on this object, or on anything below it, move whoever on SignalTarget can be moved.
class SwipeZone : public Component {
public:
    Object SignalTarget;  // unless told, the zone's own object

    void OnSwipeUp(float dt);
    void OnSwipeDown(float dt);
    void OnSwipeLeft(float dt);
    void OnSwipeRight(float dt);

private:
    Object Target() const { return SignalTarget ? SignalTarget : object; }
};

class SwipeManager : public Component {
public:
    static constexpr int kFrameOrder = 2000;  // last: when a finger lifts, all others still see the swipe

    bool detectSwipeOnlyAfterRelease = false;
    float SWIPE_THRESHOLD = 20;  // pixels

    bool IsInSwiping() const { return is_swiping_; }
    void Update() override;

private:
    void CheckSwipe(int finger);

    Vec2 finger_, last_;  // where it is; from where it moves a strip next
    Ref<SwipeZone> zone_;
    bool is_swiping_ = false;
};

// For whatever can be tapped on a strip: the press that ends a swipe is no tap. Without a manager: false.
bool IsInSwiping();
