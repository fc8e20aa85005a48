// Plays the running board as fingers do: one move, one answer to a lesson, or a moment's wait.
#pragma once

#include <string>

#include "tests/driver/driver.h"

std::string PlayBoard(Driver& game);

Vec2 PlaceOfCell(int cell);  // in pixels
