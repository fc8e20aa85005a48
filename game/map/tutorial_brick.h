// Covers some cells of a board while the pointer shows others, and follows the board.
#pragma once

#include "engine/scene/component.h"

class TutorialBlackBrickFix : public Component {
public:
    struct Cells {
        int x, y, w, h;
    };
    // A brick under `back`, by the squares of the cells 2 2 and 3 3.
    static Object Lay(Object back, Object sqr22, Object sqr33, Cells cells, bool is_black);

    void Update() override;

private:
    Object square22_, square33_;
    Cells cells_{};
};
