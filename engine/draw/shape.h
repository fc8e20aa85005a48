// What the looks need of a picture: its shape in white, and a soft glow around that. The graphics card draws
// each once, when it is first asked for.
#pragma once

#include "engine/draw/art.h"
#include "engine/draw/painter.h"

namespace Shape {

// Both stretch as their picture does. Null without a graphics card.
const Art* Silhouette(Art& art);
const Art* Glow(Art& art);

Rect GlowBox(const Art& glow, const Rect& picture);  // where it shines when the picture is there

}  // namespace Shape
