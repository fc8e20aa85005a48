// Keeps the frame around the map, and the black bands of a film on it, shown or hidden. What was decided is
// applied again for two seconds: a window that closes late can't take the frame away with it.
#pragma once

#include "engine/scene/component.h"

// On the object "MAP&HUD".
class MapAndHud : public Component {
public:
    void Show();  // the whole, after a level
    void Hide();
    void JustShow();  // the frame alone
    void JustHide();
    void JustTrailerShow();
    void JustTrailerHide();
    bool IfTrailerVisible() const { return is_trailer_shown_; }
    void UpdateOrientation();  // the screen turned: the frame goes, and soon fades in

    void Update() override;

private:
    bool is_shown_ = true, is_trailer_shown_ = false;
    float update_in_ = 0;         // seconds for which it is applied again
    float update_begins_in_ = 0;  // until that begins after a turn
};
