#pragma once

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <random>
#include <string>
#include <vector>

#include "tools/puzzles/finger.h"

using Faults = std::vector<std::string>;

struct Level {
    int id;
    double hard;       // rises with the difficulty, by a measure of each kind
    std::string text;  // what it is made of
};

// Each plays all levels of its kind, or `only` one, and adds what is wrong with them to `faults`.
std::vector<Level> PlayBeans(const std::filesystem::path& content, int only, Faults& faults);
std::vector<Level> PlayShadows(const std::filesystem::path& content, int only, Faults& faults);
std::vector<Level> PlayCards(const std::filesystem::path& content, int only, Faults& faults);

using Point = FingerPlace;
inline double Distance(Point a, Point b) { return std::hypot(a.x - b.x, a.y - b.y); }
inline double Distance(Point p, Point a, Point b) {  // from a point to the line ab
    const double dx = b.x - a.x, dy = b.y - a.y;
    const double share = std::clamp(((p.x - a.x) * dx + (p.y - a.y) * dy) / (dx * dx + dy * dy), 0.0, 1.0);
    return Distance(p, {a.x + share * dx, a.y + share * dy});
}

// The same chance in every run, so that the measures can be compared.
struct Chance {
    std::mt19937 source{1};
    int operator()(int count) { return static_cast<int>(source() % static_cast<unsigned>(count)); }
};
