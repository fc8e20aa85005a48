// The scrolling grid of the bag and the shop. It fits its frame to the screen and creates only the cells in
// view.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "game/ui/row_scroll.h"

class GoodsGrid {
public:
    // Measures of one layout: the size of a cell and of the frame's content, the width of a row, and the
    // position of the first row.
    struct Figures {
        float cell_w, cell_h, content, row, top;
        int columns;
    };
    struct Forms {
        Figures wide, tablet, phone;
    };

    // `list` names the group that holds the cells. `fill` shows item number n in a cell.
    GoodsGrid(const char* list, const Forms& forms, std::function<void(Object cell, int n)> fill)
        : list_(list), forms_(forms), fill_(std::move(fill)) {}

    void Build(Object window);  // builds the layout for the screen's orientation
    void Show(int count);       // replaces all cells, for this many items
    void Step();
    void JumpTo(int n);        // scrolls until item n is in view
    Object Cell(int n) const;  // empty if the cell is out of view

private:
    const Figures& Now() const;
    Object Part(std::string_view path) const { return center_.Child(path); }
    void Fit();
    void Place(Object cell, int n) const;
    void Clear();

    const std::string list_;
    const Forms forms_;
    const std::function<void(Object, int)> fill_;
    RowScroll scroll_;
    Object center_, items_;
    std::string cell_template_;
    std::map<int, Object> cells_;
    int count_ = 0;
    float scale_ = 1, seen_ = 1;  // a cell's scale; the number of rows in view
};
