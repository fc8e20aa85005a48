// Hint arrows for players who don't get on: over a booster that could be used, and at the screen's edge
// towards a thing beyond it.
#pragma once

#include <vector>

#include "game/hidden_object/ho_feature.h"

class HOArrows : public HOFeature {
public:
    using HOFeature::HOFeature;

    void Start();
    void Found();                                     // the player knows his way
    void PointAt(const std::vector<Object>& things);  // for some seconds, at the first that can't be seen
    void Step();                                      // every frame of play
    void PointAtBooster(bool idle);

private:
    void Show(Object thing, bool outside_alone);
    void Hide() const;

    std::vector<Object> things_;
    float shown_ = 0;  // seconds for which they are still pointed at
    float alone_ = 0;  // seconds until a newcomer gets help
};
