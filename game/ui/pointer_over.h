// Tells what is under the pointer, for parts of the screen that can be dragged. On touch screens the pointer
// is the finger.
#pragma once

#include <initializer_list>
#include <string_view>

// True over an object of this name, unless one of the given windows covers it.
bool IsPointerOverUIObject(std::string_view name,
                           std::initializer_list<std::string_view> covered_by = {"WndTutorial"});

// True over anything except the background that a finger drags (layer "MAP_BACKGROUND").
bool IsPointerOverUIObject();
