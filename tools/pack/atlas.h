// Many pictures on few pages, so that the game draws them without changing the texture.
#pragma once

#include <vector>

#include "tools/pack/bitmap.h"

struct Size {
    int width = 0, height = 0;
};

struct Layout {
    struct Spot {
        size_t page = 0;
        int x = 0, y = 0;
    };
    std::vector<Spot> spots;  // for each picture, in the order in which they were given
    std::vector<Size> pages;
};

bool IsLarge(Size picture);  // it is shown alone, so that it can leave the memory

// Places pictures without turning them, so that they take little room. A large picture is a page of its own,
// of its own size.
Layout Arrange(const std::vector<Size>& pictures);

// Draws a picture on its page and repeats its edges around it, so that neither filtering nor mipmaps mix it
// with its neighbours.
void Stamp(const Bitmap& picture, Layout::Spot spot, Bitmap& page);
