#include "game/ui/pointer_over.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/input/pointer.h"
#include "game/ui/rect_lib.h"

bool IsPointerOverUIObject(std::string_view name, std::initializer_list<std::string_view> covered_by) {
    for (const Object hit : Pointer::Under(Input::Pointer())) {
        const auto holds_hit = [hit](std::string_view window) { return RectLib::IfHasParent(hit, window); };
        if (std::any_of(covered_by.begin(), covered_by.end(), holds_hit)) return false;
        if (hit.Name() == name) return true;
    }
    return false;
}

bool IsPointerOverUIObject() {
    const auto under = Pointer::Under(Input::Pointer());
    return under.empty() || under.front().Layer() != "MAP_BACKGROUND";
}
