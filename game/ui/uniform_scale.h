// Widgets that keep their size on the screen whatever group holds them: they divide by the scales around
// them.
#pragma once

#include "engine/draw/picture.h"
#include "engine/scene/component.h"

namespace UniformScale {

// The scales of everything around an object, times a factor for the screen's shape that grows with its
// length: `base` on a square one, `gain` for each time that its longer side has the shorter one.
Vec2 ParentScale(Object object, float base = 0.7f, float gain = 0.3f);

// Gives an object the scale that makes it look `factor` times its size. False, when it is scaled to nothing
// by others.
bool Apply(Object object, float factor, Vec2 parent_scale);

// Remembers the scales around an object and tells when they are others.
class Watch {
public:
    bool Changed(Vec2 parent_scale);

private:
    Vec2 stored_;
};

}  // namespace UniformScale

enum class BUS_kind { ButtonClose, ButtonOK, ButtonSmallBlueOK };

// A plain button of one size on every screen.
class ButtonUniformScale : public Component {
public:
    BUS_kind kind = BUS_kind::ButtonClose;

    void Awake() override;
    void Update() override;

private:
    UniformScale::Watch parent_scale_;
};

enum class TUS_kind { Standard, Standard80, Standard90 };

// A text whose letters have one size on every screen, while its box keeps its authored size.
class TextUniformScale : public Component {
public:
    TUS_kind kind = TUS_kind::Standard;
    float BASE_W = 0, BASE_H = 0;

    void Awake() override;
    void Update() override;
    void SetBaseW(float value);

private:
    void TakeBase();
};

// A button with a picture of its own for being pressed.
class ButtonSprites : public Component {
public:
    Picture normal, pressed;

    void Awake() override;
};
