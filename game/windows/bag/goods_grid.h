// The grid of the bag and of the shop: fits its frame to the screen, and has a cell for every thing that can
// be seen.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "game/ui/row_scroll.h"

class GoodsGrid {
public:
    // The measures of one form: a cell, the frame's content, all cells of a row, and where the first row
    // begins.
    struct Figures {
        float cell_w, cell_h, content, row, top;
        int columns;
    };
    struct Forms {
        Figures wide, tablet, phone;
    };

    // `list` is the group that the cells stand in. `fill` writes into the cell of the n-th thing.
    GoodsGrid(const char* list, const Forms& forms, std::function<void(Object cell, int n)> fill)
        : list_(list), forms_(forms), fill_(std::move(fill)) {}

    void Build(Object window);  // for the form that the screen needs
    void Show(int count);       // so many things, all cells anew
    void Step();                // every frame
    void JumpTo(int n);         // until that one can be seen
    Object Cell(int n) const;   // empty while it can't be seen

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
    float scale_ = 1, seen_ = 1;  // of a cell; rows that can be seen
};
