// PNG and JPEG files, and the pixels in them. They may come from anywhere, so a file is asked how large it is
// before memory is taken for it.
#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "engine/base/types.h"

struct SDL_Surface;

namespace PictureFile {

struct Size {
    int width = 0, height = 0;
};
inline constexpr int kLargestSide = 8192;

// None: it is no PNG or JPEG, or too large.
std::optional<Size> SizeOf(std::string_view file);

struct Free {
    void operator()(SDL_Surface* surface) const;
};
using Pixels = std::unique_ptr<SDL_Surface, Free>;  // premultiplied, four bytes r g b a each

Pixels Blank(Size size);
Pixels Read(std::string_view file, bool is_premultiplied);  // null when it is damaged; on any thread

}  // namespace PictureFile
