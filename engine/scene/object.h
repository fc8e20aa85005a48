// A thing in the scene: a name, a place, a size, children and components.
//
// `Object` is a handle: copy it freely and keep it as long as you like. From the moment its thing is
// destroyed the handle is empty: it tests as false, setters do nothing and getters answer as for an object
// that was never there.
//
// One layout unit is one unit of the 2048 wide canvas; y grows upwards. An object's own frame has its origin
// at its pivot. Its place counts from the parent's pivot, or from the point of the parent that it is anchored
// to.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/types.h"

class Component;
struct Node;
template <class T>
class Ref;

// A point of the parent's rectangle.
enum class Anchor : uint8_t {
    Pivot,
    Middle,
    Top,
    Bottom,
    Left,
    Right,
    TopLeft,
    TopRight,
    BottomLeft,
    BottomRight
};
Vec2 ShareOf(Anchor anchor);  // from 0 0, the lower left corner, to 1 1

// What stays the same when an object gets another parent.
enum class Keep : uint8_t { Screen, Local };

// Where an object's width and height come from, unless they are its own: the art on it (a picture, a text),
// the rectangle of its parent, or the safe part of the screen.
enum class SizedBy : uint8_t { Itself, Art, Parent, Screen };

class Object {
public:
    Object() : node_(nullptr), generation_(0) {}
    // Active, without components. Without a parent it is a root; below one that is destroyed nothing comes
    // into being.
    static Object Create(std::string_view name, Object parent = {});

    explicit operator bool() const;
    friend bool operator==(const Object& p, const Object& q) { return (!p && !q) || p.Same(q); }

    // ---- Names and look-up
    const std::string& Name() const;
    void SetName(std::string_view name) const;
    std::string Path() const;  // all names from the root down, joined by "/"
    const std::string& Tag() const;
    void SetTag(std::string_view tag) const;
    const std::string& Layer() const;
    void SetLayer(std::string_view layer) const;

    // "H/TOP/button": exact names, direct children at each step, inactive ones included. Of equal names the
    // first through which the whole path leads.
    Object Child(std::string_view path) const;
    // Active objects anywhere; the first name may stand at any depth. Of several the nearest to `near`, then
    // the first in the tree. Absent names are answered in no time: ask every frame if you like.
    static Object Find(std::string_view path, Object near = {});
    static Object FindTagged(std::string_view tag);
    static std::vector<Object> AllTagged(std::string_view tag);  // active ones, the oldest first

    // ---- The tree. Children are drawn in their order, the last one in front.
    Object Parent() const;
    void SetParent(Object parent, Keep keep = Keep::Screen) const;  // as its last child; without one: a root
    int ChildCount() const;
    Object ChildAt(int index) const;
    std::vector<Object> Children() const;
    int Index() const;                     // among its siblings
    void SetIndex(int index) const;        // beyond the last one: last
    bool IsWithin(Object ancestor) const;  // itself included

    // ---- Activity. Inactive branches have no frame steps, are not drawn and not found by Find.
    void SetActive(bool active) const;
    bool IsActive() const;  // with all objects around it
    bool IsActiveSelf() const;

    // ---- Place
    Vec2 Position() const;  // from the parent's pivot
    void SetPosition(Vec2 position) const;
    void SetX(float x) const { SetPosition({x, Position().y}); }
    void SetY(float y) const { SetPosition({Position().x, y}); }
    Vec2 Offset() const;  // from the point that it is anchored to
    void SetOffset(Vec2 offset) const;
    void SetAnchor(Anchor anchor) const;  // keeps the offset
    float Angle() const;                  // degrees from 0 to 360, against the clock
    void SetAngle(float degrees) const;
    Vec2 Scale() const;
    void SetScale(Vec2 scale) const;
    void SetScale(float scale) const { SetScale(Vec2{scale, scale}); }

    // ---- Size. A new object has its parent's rectangle.
    Vec2 Size() const;
    void SetSize(Vec2 size) const;
    void SetWidth(float width) const;
    void SetHeight(float height) const;
    void SetSizedBy(SizedBy width, SizedBy height) const;
    void SetFill(float margin) const;  // the parent's rectangle, less a margin on every side
    Vec2 Pivot() const;                // 0 0 is the lower left corner, 0.5 0.5 the middle
    void SetPivot(Vec2 pivot) const;   // the rectangle moves, the place stays
    Rect Box() const;                  // its rectangle in its own frame

    // ---- Between frames. The canvas has its origin in the middle of the screen.
    Affine ToCanvas() const;
    Vec2 ToCanvas(Vec2 own) const { return ToCanvas()(own); }
    Vec2 FromCanvas(Vec2 canvas) const { return ToCanvas().Inverse()(canvas); }

    // ---- Look. What is set here holds for everything below it.
    void SetAlpha(float alpha) const;
    float Alpha() const;                      // 1 unless set
    bool HasAlpha() const;                    // ever set, or authored to fade
    void SetClip(bool clip) const;            // children show only inside its rectangle
    void SetOrder(int order) const;           // 0: as the tree says; 1 to 19 lift it within its child
    int Order() const;                        //    of the canvas, 20 and more above the whole canvas
    void SetTouchable(bool touchable) const;  // whether the pointer sees this branch at all
    void SetSolid(bool solid) const;          // takes the pointer itself; unless told, pictures do
    bool IsSolid() const;

    // ---- Components
    template <class T>
    Ref<T> Add() const;  // awakes within the call when the object is active
    template <class T>
    Ref<T> Get() const;  // on this object
    template <class T>
    Ref<T> Around() const;  // on this object, else on the nearest one around it
    template <class T>
    Ref<T> Below() const;  // the first here or below, inactive ones included
    template <class T>
    std::vector<Ref<T>> AllBelow() const;

    // ---- The end. Destroyed objects are gone for everybody at once; their memory goes with the frame.
    void Destroy() const;     // OnDestroy comes when the frame ends
    void DestroyNow() const;  // OnDestroy comes within the call
    void DestroyAfter(float game_seconds) const;

    // A copy with everything below it, under `parent`. It takes the present state of engine components and
    // the described fields of the game's; references inside it lead into the copy. Without a name:
    // "<name>(Clone)".
    Object Copy(Object parent, std::string_view name = {}) const;

private:
    friend struct Node;
    friend class World;
    Object(Node* node, uint32_t generation) : node_(node), generation_(generation) {}
    bool Same(const Object& other) const { return node_ == other.node_ && generation_ == other.generation_; }
    const std::vector<Component*>& Components() const;
    template <class T>
    static void Collect(const Object& from, std::vector<Ref<T>>& found, bool only_first);

    Node* node_;
    uint32_t generation_;
};
