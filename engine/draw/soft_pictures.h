// Pictures that are always there, because formulas draw them: plain white, and the soft shapes of which
// light, smoke and lines are made. They share one page, so that they also share a batch.
//   white         all of it
//   soft_light    a round glow
//   soft_glint    a star of four rays
//   soft_puff     a small cloud
//   soft_hole     everything but a round middle
//   soft_disc     round, with a soft edge
#pragma once

#include <string_view>

#include "engine/draw/art.h"

Art SoftPicture(std::string_view name);  // without a page when it isn't one of these
