#include "engine/draw/picture_load.h"

float PictureLoad::Step() const {
    const auto there = std::ranges::count_if(pictures_, &Picture::IsRead);
    return pictures_.empty() ? 1 : static_cast<float>(there) / static_cast<float>(pictures_.size());
}
