// A picture that shows a branch of objects: a figure in a round window, a page that turns. It shows what the
// branch looked like when it was last drawn.
#pragma once

#include "engine/draw/draw_list.h"
#include "engine/draw/painter.h"

class RenderTarget {
public:
    RenderTarget(int width, int height);  // pixels; the picture's size in units is the same
    ~RenderTarget() { picture_.Release(); }
    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    Picture AsPicture() const { return picture_; }
    // The rectangle of `branch` fills the picture. The branch need not be seen itself: it may be parked or
    // hidden.
    void Draw(Object branch);

private:
    Picture picture_;
    DrawList list_;
    Painter painter_;
};
