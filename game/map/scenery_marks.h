// Sparks where the story can go on: around places of the map, and around the buttons that lead to the other
// side of the town and to the album.
#pragma once

#include <array>

#include "game/data/springs.h"

class MapZoom;

class SceneryMarks {
public:
    SceneryMarks();
    void Step(const MapZoom& map);  // every frame; it looks around once a second

private:
    static constexpr size_t kPlaces = 34;

    float next_ = 0;                                         // seconds
    std::array<GameCoreData::t_spring, kPlaces + 1> sizes_;  // of the places' marks: those with sparks grow
};
