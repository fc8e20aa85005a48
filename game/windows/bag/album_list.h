// The album's scrolling list, one row per collection. Its frame fits the screen.
#pragma once

#include <functional>
#include <map>

#include "game/ui/row_scroll.h"

class AlbumList {
public:
    explicit AlbumList(std::function<void(Object row, int n)> fill) : fill_(std::move(fill)) {}

    void Build(Object window);  // builds the layout for the screen's orientation
    void Show(int count);       // replaces all rows, for this many collections
    void Step();
    void JumpTo(int n);
    Object Row(int n) const;  // empty if the row is out of view

private:
    Object Part(std::string_view path) const { return center_.Child(path); }
    void Fit();
    void Clear();
    void Limit();

    const std::function<void(Object, int)> fill_;
    RowScroll scroll_;
    Object center_, list_, items_;
    std::map<int, Object> rows_;
    int count_ = 0;
    float scale_ = 1, pitch_ = 1, seen_ = 1;  // a row's scale; row spacing; rows in view
};
