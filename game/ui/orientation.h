// Components that follow the turns of the screen.
#pragma once

#include "engine/scene/component.h"

// Base of windows, lists and parts of the HUD that lay themselves out anew when the screen turns. Whoever
// wants to hear of it registers in Awake with ScreenLayout::OrientationAddListener, and leaves in OnDestroy.
class OrientationListener : public Component {
public:
    virtual void OrientationChanged() {}
};

// A scale for each orientation.
class OrientationChangeScale : public Component {
public:
    float scaleV = 1, scaleH = 1;

    void Awake() override;
    void OnDestroy() override;
    void OrientationChanged();
};

// Stands on the root of each scene with an interface and tells everybody when the screen has another shape.
class OrientationFunction : public Component {
public:
    void Awake() override;
    void OnScreenChanged() override { OrientationChanged(); }
    void OrientationChanged();
};
