// Brings pictures to the graphics card before somebody shows them, so that they come together.
#pragma once

#include <vector>

#include "engine/draw/picture.h"

class PictureLoad {
public:
    explicit PictureLoad(std::vector<Picture> pictures) : pictures_(std::move(pictures)) {}
    float Step() const;  // goes on, once a frame; the share that is there

private:
    std::vector<Picture> pictures_;
};
