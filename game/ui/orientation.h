// Components that react when the screen turns.
#pragma once

#include "engine/scene/component.h"

// Base of components that change their layout when the screen turns. A derived class registers itself in
// Awake with ScreenLayout::OrientationAddListener, and removes itself in OnDestroy.
class OrientationListener : public Component {
public:
    virtual void OrientationChanged() {}
};

// Sets a separate scale for each orientation.
class OrientationChangeScale : public Component {
public:
    float scaleV = 1, scaleH = 1;

    void Awake() override;
    void OnDestroy() override;
    void OrientationChanged();
};

// Belongs on the root of each scene with an interface. Calls all listeners when the screen's shape changes.
class OrientationFunction : public Component {
public:
    void Awake() override;
    void OnScreenChanged() override { OrientationChanged(); }
    void OrientationChanged();
};
