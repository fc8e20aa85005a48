// A sign above a character or an object on the map. It has the same size everywhere, and is hidden while the
// map is covered.
#pragma once

#include "engine/scene/component.h"

class QuestIndicator : public Component {
public:
    void SetAlpha(float alpha) { alpha_ = alpha; }

    void Awake() override;
    void Update() override;

private:
    float alpha_ = 1;
};
