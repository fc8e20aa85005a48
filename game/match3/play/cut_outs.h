// The dark over a board while a lesson shows some of its cells: rectangles that leave these open.
#pragma once

#include <string_view>
#include <vector>

struct DarkBlock {
    int x, y, w, h;  // in cells
};
std::vector<DarkBlock> DarkAround(std::string_view open_cells);  // "42 43": columns and rows
