#include "game/data/tools/geometry.h"

namespace MyMath {

namespace {

// The position of the crossing on each segment, from 0 to 1.
struct Crossing {
    float first, second;
};

std::optional<Crossing> Cross(Vec2 a1, Vec2 b1, Vec2 a2, Vec2 b2) {
    const Vec2 d1 = b1 - a1, d2 = b2 - a2, w = a1 - a2;
    const float denominator = d1.y * d2.x - d1.x * d2.y;
    if (std::abs(denominator) <= 0.0001f) return {};
    return Crossing{(w.x * d2.y - w.y * d2.x) / denominator, (w.x * d1.y - w.y * d1.x) / denominator};
}

bool Within(Crossing at, float margin) {
    return std::min(at.first, at.second) >= margin && std::max(at.first, at.second) <= 1 - margin;
}

}  // namespace

std::optional<Vec2> GetSegmentWithSegmentIntersection(Vec2 a1, Vec2 b1, Vec2 a2, Vec2 b2) {
    const auto at = Cross(a1, b1, a2, b2);
    if (!at || !Within(*at, 0)) return {};
    return a1 + (b1 - a1) * at->first;
}

bool IfSegmentWithSegmentIntersectionExcludeEnds(Vec2 a1, Vec2 b1, Vec2 a2, Vec2 b2) {
    const auto at = Cross(a1, b1, a2, b2);
    return at && Within(*at, 0.001f);
}

float UnwindVector2D(Vec2 v) {
    if (v.Length() <= 0.00001f) return kPi / 2;
    const float angle = std::atan2(v.y, v.x);
    return angle < 0 ? angle + 2 * kPi : angle;
}

float GetYBasingOnKnownSegmentPoints(float x1, float y1, float x2, float y2, float x) {
    return y1 + (y2 - y1) * (x - x1) / (x2 - x1);
}

Vec2 GetBezierSplinePoint(Vec2 v0, Vec2 v1, Vec2 v2, Vec2 v3, float t) {
    const float s = 1 - t;
    return v0 * (s * s * s) + v1 * (3 * t * s * s) + v2 * (3 * t * t * s) + v3 * (t * t * t);
}

}  // namespace MyMath

float AnimField::GetValue(float frame) const {
    if (keys_.empty()) return 0;
    for (size_t i = 0; i < keys_.size(); i++) {
        if (static_cast<float>(keys_[i].first) < frame) continue;
        if (i == 0) return keys_[0].second;
        const auto& [x1, y1] = keys_[i - 1];
        const auto& [x2, y2] = keys_[i];
        return MyMath::GetYBasingOnKnownSegmentPoints(static_cast<float>(x1), y1, static_cast<float>(x2), y2,
                                                      frame);
    }
    return keys_.back().second;
}
