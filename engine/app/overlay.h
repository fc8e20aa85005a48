// Native screens of others (the maker's shop windows and panels): they draw over the interface, and take what
// they want of the input before it. A finger or key that one of them took is absent from the game until it is
// released.
#pragma once

#include "engine/draw/display.h"
#include "engine/input/input.h"

class OverlayScreen {
public:
    virtual ~OverlayScreen() = default;
    // True: it takes the event, and the game doesn't get it. It is asked about what begins (a finger or key
    // that goes down, the wheel, a text) and gets the rest of each press that it took.
    virtual bool Take(const Input::Event& event) = 0;
    virtual void Draw(Painter& painter) = 0;  // on the canvas, clipped to nothing
};

namespace Overlay {

void Add(OverlayScreen& screen);  // in front of the others
void Remove(OverlayScreen& screen);

// Input comes through here: the window and the driver of the tests post it, and what no screen takes goes on
// to the game.
void Post(const Input::Event& event);
Display::Painting Painting();

}  // namespace Overlay
