// The album's list: a row a collection, in a frame that fits the screen.
#pragma once

#include <functional>
#include <map>

#include "game/ui/row_scroll.h"

class AlbumList {
public:
    explicit AlbumList(std::function<void(Object row, int n)> fill) : fill_(std::move(fill)) {}

    void Build(Object window);  // for the form that the screen needs
    void Show(int count);       // so many collections, all rows anew
    void Step();                // every frame
    void JumpTo(int n);
    Object Row(int n) const;  // empty while it can't be seen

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
    float scale_ = 1, pitch_ = 1, seen_ = 1;  // of a row; from one to the next; how many can be seen
};
