// Native screens of others (the maker's shop windows and panels) that draw over the interface and take what they want
// of the input before it. A finger or key that they take is absent from the game until it is released.
#pragma once

#include "engine/draw/picture.h"
#include "engine/input/input.h"

class OverlayScreen {
public:
    virtual ~OverlayScreen() = default;
    virtual bool Take(const Input::Event& event) = 0;    // true: nobody else hears of it
    virtual void Draw(class OverlayPainter& painter) = 0;
};

// Pixels, origin at the upper left corner.
class OverlayPainter {
public:
    virtual ~OverlayPainter() = default;
    virtual void Draw(Picture picture, const Rect& part, const Rect& place, const Color& color) = 0;
};

namespace Overlay {

void Add(OverlayScreen& screen);               // in front of the others
void Remove(OverlayScreen& screen);

}  // namespace Overlay
