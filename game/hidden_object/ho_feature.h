// What the features of a search have in common: they are parts of its one controller.
#pragma once

#include "engine/scene/component.h"

class HOManager;

class HOFeature : public Feature {
public:
    explicit HOFeature(HOManager& ho);

protected:
    HOManager& ho;
};
