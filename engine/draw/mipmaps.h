// Smaller copies of a picture, from which the graphics card draws it when it is small on screen. Without them
// a zoomed-out map shimmers. They are sharpened a little: the card mixes two of them, which softens what they
// show.
#pragma once

#include <vector>

#include "engine/draw/picture_file.h"

// The picture itself, then its copies, each half as wide and high as the one before, down to one pixel.
std::vector<PictureFile::Pixels> WithMipmaps(PictureFile::Pixels picture);
