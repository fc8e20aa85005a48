// What the attributes of objects do: at, size, alpha, call... What concerns a picture or a text alone (pic,
// font...) are the fields of its class.
#pragma once

#include <string_view>

#include "engine/scene/object.h"

struct ObjectAttribute {
    const char* name;
    const char* kind;                                      // what a value looks like
    bool (*apply)(Object object, std::string_view value);  // false: the value is not of this kind
    bool for_visuals = false;                              // only objects that show something have it
};

namespace Attributes {

const ObjectAttribute* Named(std::string_view name, bool is_visual);

}  // namespace Attributes
