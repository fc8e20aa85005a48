#include "game/data/tools/springs.h"

namespace GameCoreData {

namespace {

constexpr float kLongestFrame = 0.1f, kLongestPart = 0.01f;

// Calls `part` for each step of the frame until it returns false.
template <class Part>
void InParts(float dt, Part part) {
    const float all = std::min(dt, kLongestFrame);
    for (float done = 0; done < all;) {
        const float h = std::min(all - done, kLongestPart);
        if (!part(h)) return;
        done += h;
    }
}

Vec2 Normalised(Vec2 v) {
    const float length = v.Length();
    return length > 0.00001f ? v * (1 / length) : Vec2{};
}

}  // namespace

void t_spring::SetParams(float stiffness) { SetParams(stiffness, 2 * std::sqrt(stiffness)); }

void t_spring::SetParams(float stiffness, float damping) {
    ks_ = stiffness;
    kd_ = damping;
}

void t_spring::SetThreshold(float distance, float speed) {
    threshold_x_ = distance;
    threshold_v_ = speed;
}

void t_spring::SetInitValue(float x) {
    SetNow(x);
    v_ = 0;
}

bool t_spring::Update(float dt) {
    const bool slow = std::abs(v_) < threshold_v_;
    if (cur_x_ == goal_x_ && (threshold_v_ == 0 || slow)) return false;
    if (slow && std::abs(cur_x_ - goal_x_) < threshold_x_) {
        SetInitValue(goal_x_);
        return true;
    }
    InParts(dt, [this](float h) {
        const float before = cur_x_ - goal_x_;
        v_ += h * (-kd_ * v_ - ks_ * before);
        if (max_v_ > 0) v_ = std::min(v_, max_v_);
        cur_x_ += h * v_;
        const float after = cur_x_ - goal_x_;
        const bool arrived = (before >= 0 && after <= 0) || (before <= 0 && after >= 0);
        if (!ideal_ || !arrived) return true;
        SetInitValue(goal_x_);
        return false;
    });
    return true;
}

void t_springlinear::Update(float dt) {
    const float way = goal_x_ - cur_x_, step = speed_ * dt;
    cur_x_ = step < std::abs(way) ? cur_x_ + std::copysign(step, way) : goal_x_;
}

void t_stiffvectorspring::SetParams(float stiffness, float damping) {
    ks_ = stiffness;
    kd_ = damping;
}

void t_stiffvectorspring::SetInitValue(Vec2 p) {
    cur_x_ = goal_x_ = p;
    v_ = {};
}

void t_stiffvectorspring::SetGoal(Vec2 p) {
    goal_x_ = p;
    if (goal_x_ != cur_x_) v_ = Normalised(goal_x_ - cur_x_) * v_.Length();
}

void t_stiffvectorspring::ClampV() {
    if (max_v_ == 0) return;
    const float speed = v_.Length();
    if (speed > 0 && speed < min_v_) {
        v_ = Normalised(v_) * min_v_;
    } else if (speed > max_v_) {
        v_ = Normalised(v_) * max_v_;
    }
}

void t_stiffvectorspring::Update(float dt) {
    InParts(dt, [this](float h) {
        const Vec2 off = cur_x_ - goal_x_;
        time_at_goal_ = off == Vec2{} ? time_at_goal_ + h : 0;
        if (time_at_goal_ > 0.2f) v_ = v_ * std::max(1 - kd_ * h, 0.0f);
        v_ = v_ - off * (ks_ * h);
        ClampV();
        const Vec2 step = v_ * h;
        cur_x_ = step.Length() > off.Length() ? goal_x_ : cur_x_ + step;
        return true;
    });
}

}  // namespace GameCoreData
