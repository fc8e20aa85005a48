// The map under the player's fingers, wheel and arrow keys.
#pragma once

#include "game/map/feature.h"
#include "game/map/map_view.h"

class MapCamera : public MapFeature, public MapView {
public:
    explicit MapCamera(MapZoom& map);

    void LookWhereItWasLeft();  // after the progress was read
    void Follow();              // glides on, and shows it on the map's object
    void StepWheelAndKeys();
    bool StepTouch();  // false: a finger holds something in front of the map

    bool IsFingerMoving() const { return is_held_ && touch_ == Touch::Moving; }  // then a tap is none

    // Holds the centre on a point until the zoom has arrived: trailers show a place so.
    void AnimateTo(Vec2 center, float raw_scale);

private:
    bool IsMapAt(Vec2 pixels) const;  // and nothing in front of it

    enum class Touch { Tap, Moving };

    bool is_held_ = false;      // a finger holds the map
    bool holds_other_ = false;  // or what lies in front of it
    Touch touch_ = Touch::Tap;
    Vec2 touched_at_;  // where the first finger touched down
    bool holds_center_ = false;
    Vec2 held_center_;
};
