// What the world keeps: for the sources of this folder alone.
#pragma once

#include <deque>
#include <map>
#include <memory>

#include "engine/base/by_name.h"
#include "engine/scene/world.h"

struct World::Lists {
    std::deque<Node> nodes;  // stay where they are, so that handles can look at them
    std::vector<Node*> free;
    std::vector<Node*> roots;
    ByName<std::unique_ptr<NameEntry>> names;
    ByName<std::vector<Node*>> tags;
    std::map<int, std::vector<Component*>> updates, steps;  // by frame_order
    std::vector<Ref<Component>> to_start;
    std::vector<std::pair<double, Object>> to_destroy;  // at a game time
    std::vector<Node*> condemned, buried;
    std::vector<Component*> condemned_components, buried_components;
    size_t count = 0;
};
