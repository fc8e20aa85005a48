#pragma once

#include <functional>
#include <vector>

namespace Puzzles {

// Returns a whole number from 0 to below `count`, all of them equally often.
using Dice = std::function<int(int count)>;

// Takes one at random out of a list that isn't empty.
template <class T>
T Draw(std::vector<T>& from, const Dice& dice) {
    const auto one = from.begin() + dice(static_cast<int>(from.size()));
    const T drawn = *one;
    from.erase(one);
    return drawn;
}

}  // namespace Puzzles
