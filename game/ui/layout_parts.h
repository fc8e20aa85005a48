// Small layout components for templates.
#pragma once

#include "game/ui/orientation.h"

// Scales a window to fit the free part of the screen.
class WindowFitScale : public OrientationListener {
public:
    bool is_vertical = false;      // belongs to the portrait layout
    float max_possible_scale = 0;  // 0: no limit

    void Awake() override;
    void OnDestroy() override;
    void OrientationChanged() override { Rescale(); }
    void Rescale();
};

// Shows the child "iPAD" or "iPHONE", depending on the device.
class SelectorPADorPHONE : public Component {
public:
    void Awake() override;
};

// Moves an object relative to its place in the template. A new offset replaces the old one.
class MakeOffset : public Component {
public:
    Vec2 init_p, offset;
    bool init_p_saved = false;

    void Awake() override;
    void SaveLocalP();
    void UpdateWidgets();
    void SetOffsetX(float x);
    void SetOffsetY(float y);
    void SetOffsetInitX(float x);
    void SetOffsetInitY(float y);
};

// Keeps the object at the same point of its sibling `root` while that one moves and rotates.
class RectDependancy : public Component {
public:
    Object root;
    float rotation = 0;
    Vec2 ParentPoint;

    void Update() override;
};

class CopyScaleFrom : public Component {
public:
    Object goCopyFrom;

    void Update() override;
};

// The half-transparent dark background behind windows.
class StdBlackBack : public Component {
public:
    void Awake() override;
};
