// A sign over a head or a thing on the map. It is as large as all others, whatever it stands on, and gone
// while something covers the map.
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
