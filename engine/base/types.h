// The plain values that every other header speaks of: points, rectangles, colours.
#pragma once

#include <algorithm>
#include <cmath>

struct Vec2 {
    float x = 0, y = 0;

    friend bool operator==(Vec2, Vec2) = default;
    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
    friend Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
    friend Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    float Length() const { return std::hypot(x, y); }
};

// A rectangle by its edges; y grows upwards.
struct Rect {
    float left = 0, bottom = 0, right = 0, top = 0;

    friend bool operator==(const Rect&, const Rect&) = default;
    float Width() const { return right - left; }
    float Height() const { return top - bottom; }
    Vec2 Middle() const { return {(left + right) / 2, (bottom + top) / 2}; }
    bool Empty() const { return right <= left || top <= bottom; }
    bool Contains(Vec2 p) const { return p.x >= left && p.x < right && p.y >= bottom && p.y < top; }
    bool Touches(const Rect& r) const {
        return left < r.right && r.left < right && bottom < r.top && r.bottom < top;
    }
    Rect Within(const Rect& r) const {
        return {std::max(left, r.left), std::max(bottom, r.bottom), std::min(right, r.right), std::min(top, r.top)};
    }
};

// Red, green, blue and alpha from 0 to 1, alpha not yet multiplied in.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    friend bool operator==(const Color&, const Color&) = default;
    friend Color operator*(const Color& p, const Color& q) { return {p.r * q.r, p.g * q.g, p.b * q.b, p.a * q.a}; }
};

inline constexpr float kPi = 3.14159265f;
