// What the pointer is over, for lists, the map and all else that a finger moves. On touch screens the pointer
// follows the finger.
#pragma once

#include <initializer_list>
#include <string_view>

// Over an object of this name, with nothing of those windows before it.
bool IsPointerOverUIObject(std::string_view name,
                           std::initializer_list<std::string_view> covered_by = {"WndTutorial"});

// Over anything but the picture that a finger moves: what is on the layer "MAP_BACKGROUND".
bool IsPointerOverUIObject();
