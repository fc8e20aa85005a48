// What stands behind an `Object`. Only the engine's own rooms look in here: the scene, drawing and hit tests.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/types.h"
#include "engine/scene/object.h"

class Component;
class Visual;

// A name and all nodes that have it: look-ups by name cost one hash.
struct NameEntry {
    const std::string text;
    std::vector<Node*> bearers;
};

struct Node {
    uint32_t generation = 1;
    bool doomed = false;                     // destroyed; its memory is still here
    bool active_self = true, active = true;  // active: with everything around it
    bool hidden = false;                     // by the element manager: it takes no pointer, but lives on
    bool clips = false, has_alpha = false, touchable = true, solid = false, solid_set = false;
    bool own_pivot = false;  // else the parent's, as long as the size is too
    Anchor anchor = Anchor::Pivot;
    SizedBy width_by = SizedBy::Parent, height_by = SizedBy::Parent;

    Vec2 offset, size, scale{1, 1}, pivot{0.5f, 0.5f};
    float turn = 0, alpha = 1, margin = 0;
    float shown = 1;    // how far it has faded in; at 0 the branch is not drawn
    float pressed = 1;  // drawn smaller while a finger holds it
    int order = 0;

    Node* parent = nullptr;
    std::vector<Node*> children;
    std::vector<Component*> components;
    Visual* visual = nullptr;  // the component that draws, if any

    NameEntry* name = nullptr;
    size_t name_place = 0;  // in its bearers
    std::string tag, layer;
    std::string scene;  // of a root: the scene that it came with

    Object Handle() { return {this, generation}; }
    Node& Root() { return parent ? parent->Root() : *this; }
    static Node* Of(const Object& object) { return object ? object.node_ : nullptr; }
    // Null also while it is destroyed: its OnDestroy still sees it, but nothing may be tied to it any more.
    static Node* Lasting(const Object& object) {
        Node* node = Of(object);
        return node && !node->doomed ? node : nullptr;
    }
    static bool IsGone(const Object& object) { return object.node_ && !Lasting(object); }  // none is not gone

    // The rectangle of the parent as its children see it.
    struct Frame {
        Vec2 size, pivot;
        Vec2 Point(Anchor anchor) const;  // from the pivot
    };
    Frame FrameWithin(const Frame& around) const;
    Frame OwnFrame() const;
    Frame ParentFrame() const;
    Vec2 PositionWithin(const Frame& around) const;
    Vec2 Position() const;
};
