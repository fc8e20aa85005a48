// What the features of the map have in common: they are parts of the one map, and reach each other through
// it.
#pragma once

#include "engine/scene/component.h"

class MapZoom;

class MapFeature : public Feature {
public:
    explicit MapFeature(MapZoom& map);

protected:
    MapZoom& map;
};
