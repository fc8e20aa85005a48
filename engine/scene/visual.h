// What an object looks like: a picture, a text, particles, lines. An object has at most one.
#pragma once

#include "engine/scene/component.h"

class Painter;

// Where and how a visual is drawn in this frame.
struct Placed {
    Affine to_canvas;  // from the object's own frame
    Rect box;          // its rectangle in that frame; negative sizes mirror it
    float alpha = 1;   // of everything around it
    Rect clip;         // what may show, on the canvas
};

class Visual : public Component {
public:
    // The size of its art. `width`: as wide as the object was told to be, 0 for as wide as it likes.
    virtual Vec2 ArtSize(float width) const = 0;
    virtual void Draw(Painter& painter, const Placed& placed) const = 0;

    // Whether it takes the pointer unless its object says otherwise.
    virtual bool IsSolid() const { return false; }
    // How far it draws beyond its rectangle.
    virtual float Reach() const { return 0; }

    Color color;   // multiplies the art's own
    Rect padding;  // shrinks what the pointer hits: left, bottom, right, top

protected:
    Visual();
};
