// Sparks where the story continues: around locations, and around the buttons for day and night and for the
// album.
#pragma once

#include <array>

#include "game/data/tools/springs.h"

class MapZoom;

class SceneryMarks {
public:
    SceneryMarks();
    void Step(const MapZoom& map);  // every frame; checks once a second

private:
    static constexpr size_t kPlaces = 34;

    float next_ = 0;  // seconds until the next check
    // The marks of the locations, which grow where there are sparks.
    std::array<GameCoreData::t_spring, kPlaces + 1> sizes_;
};
