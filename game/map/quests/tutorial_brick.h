// Covers cells of a board while the pointer shows others. It moves with the board.
#pragma once

#include "engine/scene/component.h"

class TutorialBlackBrickFix : public Component {
public:
    struct Cells {
        int x, y, w, h;
    };
    // Adds a brick below `back`. The squares of the cells 2 2 and 3 3 give its place and size.
    static Object Lay(Object back, Object sqr22, Object sqr33, Cells cells, bool is_black);

    void Update() override;

private:
    Object square22_, square33_;
    Cells cells_{};
};
