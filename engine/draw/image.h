// Shows a picture over its object's rectangle. A picture with cut margins stretches as a frame; a negative
// size draws it mirrored.
#pragma once

#include "engine/draw/picture.h"
#include "engine/scene/visual.h"

// A way to set a picture off from its surroundings.
enum class Look : uint8_t {
    Plain,
    Contour,    // a glowing outline behind it
    Flash,      // filled with one colour, over the picture
    Brighten,   // light added to it
    Light,      // itself light, added to what is behind: rays, glows
    Spotlight,  // one colour everywhere but in a soft round hole: the night mask
};

class Image : public Visual {
public:
    Picture picture;
    Look look = Look::Plain;
    Color look_color{1, 0.82f, 0.31f, 1};
    float look_strength = 1;      // 0 to 1
    float look_pulse = 0;         // times a second that it swells and sinks; 0: steady
    bool may_come_later = false;  // the frame doesn't wait until a large picture is read

    void SetPicture(std::string_view name) { picture = Picture::Find(name); }

    Vec2 ArtSize(float width) const override;
    void Draw(Painter& painter, const Placed& placed) const override;
    bool IsSolid() const override { return true; }
    float Reach() const override;
};
