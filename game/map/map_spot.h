// A small thing on the map's ground that can be tapped: a hunt or a crack.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/object.h"

// Stands on this place of the map from now on, instead of what stood there. Empty: it has no template.
Object PlaceMapSpot(const std::string& template_name, Object place, std::function<void()> on_tap);
