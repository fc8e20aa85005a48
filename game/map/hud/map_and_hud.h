// Shows and hides the HUD and the black bands of films. Each decision is applied again for two seconds, so
// that a window that closes late can't hide the HUD.
#pragma once

#include "engine/scene/component.h"

// The component of the object "MAP&HUD".
class MapAndHud : public Component {
public:
    void Show();  // everything, after a level
    void Hide();
    void JustShow();  // the HUD alone
    void JustHide();
    void JustTrailerShow();
    void JustTrailerHide();
    void UpdateOrientation();  // after the screen turned: hides the HUD and soon fades it in

    void Update() override;

private:
    bool is_shown_ = true, is_trailer_shown_ = false;
    float update_in_ = 0;         // seconds for which the decision is still applied
    float update_begins_in_ = 0;  // seconds until that begins after a turn
};
