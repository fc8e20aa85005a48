// What stands behind a `Picture`. Only drawing looks in here.
#pragma once

#include <memory>
#include <optional>

#include "engine/draw/picture.h"
#include "engine/draw/texture.h"

struct Art {
    std::string name;
    std::shared_ptr<Texture> page;     // null: it has a size, but nothing to see
    float x = 0, y = 0, w = 0, h = 0;  // its part of the page, in pixels from the upper left
    Vec2 size;                         // in units
    Rect cut;
    float empty = 0;               // so much of it on each side shows nothing, and isn't drawn
    std::optional<Bundle> bundle;  // that it came from
    bool releasable = false;       // made by code, which may take it back

    std::shared_ptr<Art> silhouette, glow;  // drawn when a look first needs them

    static Art* Of(Picture picture);  // null when it is empty
    static Picture Add(Art art);
    static Picture AddWhole(std::shared_ptr<Texture> page, std::string_view name);
};
