// A small thing on the map's ground that can be tapped: a hunt or a crack.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/object.h"

// Replaces what stood at this place of the map. Returns an empty object when there is no such template.
Object PlaceMapSpot(const std::string& template_name, Object place, std::function<void()> on_tap);
