// Everything that is shown, from back to front. Drawing and hit tests walk the same list: what looks to be in front
// also takes the pointer first.
#pragma once

#include <vector>

#include "engine/draw/visual.h"

struct Shown {
    Object object;
    Visual* visual = nullptr;                  // null: a bare area that takes the pointer
    Placed placed;
    bool touchable = true;
};

class DrawList {
public:
    void Build();                              // as everything stands now
    const std::vector<Shown>& BackToFront() const { return shown_; }

private:
    struct Inherited;
    void Walk(const struct Node& node, const Inherited& around);

    struct Lifted {
        int order;
        size_t from, to;                       // in lifted_shown_
    };
    std::vector<Shown> shown_, lifted_shown_, above_;
    std::vector<Lifted> lifted_;
};
