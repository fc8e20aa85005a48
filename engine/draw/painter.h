// Turns what visuals want to show into a few large batches for the graphics card. All colours are premultiplied on
// the way; visuals speak of plain ones.
#pragma once

#include <span>

#include "engine/draw/image.h"

struct Vertex {
    Vec2 place;                                // on the canvas
    Vec2 at;                                   // in the picture: 0 0 is its upper left corner, 1 1 the lower right one
    Color color;
};

class Painter {
public:
    enum class Mix : uint8_t { Over, Add, Silhouette };  // Silhouette: the colour in the picture's shape

    // A picture over a rectangle in the frame of `placed`; frames keep their corners.
    void Draw(Picture picture, const Placed& placed, const Rect& box, const Color& color, Mix mix = Mix::Over);
    // A rectangle of one colour.
    void Fill(const Placed& placed, const Rect& box, const Color& color, Mix mix = Mix::Over);
    // Any triangles, three vertices each; without a picture they are plain.
    void Triangles(Picture picture, std::span<const Vertex> vertices, const Rect& clip, Mix mix = Mix::Over);
};
