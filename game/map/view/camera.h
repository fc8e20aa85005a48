// Moves the map by fingers, mouse wheel and arrow keys.
#pragma once

#include "game/map/feature.h"
#include "game/map/view/map_view.h"

class MapCamera : public MapFeature, public MapView {
public:
    explicit MapCamera(MapZoom& map);

    void LookWhereItWasLeft();  // restores the saved centre and zoom
    void Follow();              // moves a step towards the goal and places the map's object
    void StepWheelAndKeys();
    bool StepTouch();  // false: the finger touched something in front of the map

    bool IsFingerMoving() const { return is_held_ && touch_ == Touch::Moving; }  // then its release is no tap

    // Keeps the centre on this point until the zoom has reached its goal. For trailers.
    void AnimateTo(Vec2 center, float raw_scale);

private:
    bool IsMapAt(Vec2 pixels) const;  // the map is the topmost object there

    enum class Touch { Tap, Moving };

    bool is_held_ = false;      // a finger holds the map
    bool holds_other_ = false;  // a finger holds an object in front of the map
    Touch touch_ = Touch::Tap;
    bool holds_center_ = false;
    Vec2 held_center_;
};
