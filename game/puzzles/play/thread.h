// A thread as it is seen: dots in a row that sway, with a gleam that runs along them.
#pragma once

#include <vector>

#include "engine/scene/object.h"

class Thread {
public:
    Thread(Object drawn, const Color& color) : drawn_(drawn), color_(color) {}

    void SetColor(const Color& color) { color_ = color; }
    void Draw(const std::vector<Vec2>& way);  // every frame, through these places
    void Slip();                              // it runs back to where it began, and is gone
    bool IsGone() const { return share_ <= 0; }

private:
    Object drawn_;
    Color color_;
    float share_ = 1;  // how much of it is there
    bool slips_ = false;
};
