// The base of the map's features: each belongs to the map, and reaches the other features through it.
#pragma once

#include "engine/scene/component.h"

class MapZoom;

class MapFeature : public Feature {
public:
    explicit MapFeature(MapZoom& map);

protected:
    MapZoom& map;
};
