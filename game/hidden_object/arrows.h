// Hint arrows for players who are stuck: above a booster that they could use, and towards a thing that is out
// of view.
#pragma once

#include <vector>

#include "game/hidden_object/ho_feature.h"

class HOArrows : public HOFeature {
public:
    using HOFeature::HOFeature;

    void Start();
    void Found();                                     // called when the player finds a thing
    void PointAt(const std::vector<Object>& things);  // for seconds, at the first one out of view
    void Step();                                      // called every frame during play
    void PointAtBooster(bool idle);

private:
    void Show(Object thing, bool outside_alone);
    void Hide() const;

    std::vector<Object> things_;
    float shown_ = 0;  // seconds left of PointAt
    float alone_ = 0;  // seconds until an arrow helps a beginner who finds nothing
};
