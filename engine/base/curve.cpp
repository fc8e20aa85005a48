#include "engine/base/curve.h"

float Curve::Slope(size_t i) const {
    const float length = keys_[i + 1].time - keys_[i].time;
    return length > 0 ? (keys_[i + 1].value - keys_[i].value) / length : 0;
}

float Curve::At(float time) const {
    if (keys_.empty()) return 0;
    if (time <= keys_.front().time) return keys_.front().value;
    if (time >= keys_.back().time) return keys_.back().value;
    size_t i = 0;
    while (keys_[i + 1].time <= time) i++;
    // In a key that has neighbours it goes on halfway between the two directions.
    const float length = keys_[i + 1].time - keys_[i].time, t = (time - keys_[i].time) / length;
    const float leaves = (i > 0 ? (Slope(i - 1) + Slope(i)) / 2 : Slope(i)) * length;
    const float arrives = (i + 2 < keys_.size() ? (Slope(i) + Slope(i + 1)) / 2 : Slope(i)) * length;
    const float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * keys_[i].value + (t3 - 2 * t2 + t) * leaves +
           (3 * t2 - 2 * t3) * keys_[i + 1].value + (t3 - t2) * arrives;
}
