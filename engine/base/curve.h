// A value that changes over time, by its keys: straight between two of them, rounded where it turns, at rest
// before the first and after the last. Things fly along a pair of these.
//
//     const Curve x{{0, start.x}, {0.4f, 0}}, y{{0, start.y}, {0.2f, start.y + 80}, {0.5f, 0}};
//     object.SetPosition({x.At(time), y.At(time)});
#pragma once

#include <cstddef>
#include <initializer_list>
#include <vector>

class Curve {
public:
    struct Key {
        float time, value;
    };

    Curve() = default;
    Curve(std::initializer_list<Key> keys) : keys_(keys) {}
    void Add(Key key) { keys_.push_back(key); }  // in the order of time, like those above

    float At(float time) const;  // 0 without keys

private:
    float Slope(size_t i) const;      // from key i to the next
    float Direction(size_t i) const;  // in key i

    std::vector<Key> keys_;
};

// From 0 to 1 with a gentle start and a gentle end.
constexpr float Eased(float share) { return share * share * (3 - 2 * share); }
