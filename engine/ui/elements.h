// Shows and hides parts of the interface by name: windows, HUD bars, loading screens. One name may stand for
// several objects. A hidden element is not drawn and takes no pointer, from the moment hiding begins, but it
// lives on: it has its frame steps and can be found. Showing and hiding are cheap to repeat every frame.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"

namespace Elements {

void Show(std::string_view category, std::string_view name, bool instantly = false);
void Hide(std::string_view category, std::string_view name, bool instantly = false);
bool IsShown(std::string_view category, std::string_view name);
bool IsHidden(Object object);  // it stands in a hidden one, or is one

void Step();  // fades what is on its way; by the frame alone

}  // namespace Elements

// Marks an object as an element: <Group element="HO/HO_HUD_TOP"/>. Elements are hidden until somebody shows
// them.
class Element : public Component {
public:
    std::string category = "Windows", name;
    void Name(std::string_view its_category, std::string_view its_name);  // what code adds is named here

    void Awake() override;
};
