// Everything that is shown, from back to front. Drawing and hit tests walk the same list: what looks to be in
// front also takes the pointer first.
#pragma once

#include <vector>

#include "engine/scene/visual.h"

struct DrawEntry {
    Object object;
    Visual* visual = nullptr;  // null: a bare area that takes the pointer
    Placed placed;
    bool touchable = true;
};

class DrawList {
public:
    // As everything stands now. What a finger holds is drawn smaller, but for the finger it keeps its size.
    enum class Held { KeepsSize, Shrinks };
    void Build(Held held = Held::KeepsSize);
    // One branch alone, in the frame of its first object, whose rectangle cuts it. Nothing around it counts:
    // it may be parked, hidden or faded.
    void BuildBranch(Object branch);
    const std::vector<DrawEntry>& BackToFront() const { return shown_; }

private:
    struct Inherited;
    struct Lifted {
        int order;
        size_t number;  // equals stay as they came
        DrawEntry shown;
    };
    void Walk(struct Node& node, const Inherited& around);
    void Show(Node& node, const Inherited& around, Inherited own);
    void Add(Node& node, const Inherited& own, Rect box);
    void AppendInOrder(std::vector<Lifted>& lifted);

    Held held_ = Held::KeepsSize;
    const Node* top_ = nullptr;  // whose children are the canvas's: a root, or the branch
    std::vector<DrawEntry> shown_;
    std::vector<Lifted> lifted_, above_;  // within a child of the canvas; above the canvas
};
