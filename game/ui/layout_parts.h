// Small components that designers put on objects to place them.
#pragma once

#include "game/ui/orientation.h"

// Fits a window into the part of the screen that its orientation leaves free.
class WindowFitScale : public OrientationListener {
public:
    bool is_vertical = false;      // belongs to the portrait form
    float max_possible_scale = 0;  // 0: as large as it gets

    void Awake() override;
    void OnDestroy() override;
    void OrientationChanged() override { Rescale(); }
    void Rescale();
};

// Shows the child "iPAD" or "iPHONE", as the screen is.
class SelectorPADorPHONE : public Component {
public:
    void Awake() override;
};

// Moves an object away from its authored place, which stays known: offsets never add up.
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

// Stays on the same point of its neighbour `root` while that turns and moves.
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

// The half dark ground behind windows.
class StdBlackBack : public Component {
public:
    void Awake() override;
};
