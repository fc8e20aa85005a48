// Values that move towards a goal: sliding windows, scroll positions, counters, cameras. The owner updates
// them once a frame. A frame counts as at most 0.1 s and is computed in steps of at most 0.01 s, so that slow
// frames cause no jumps.
#pragma once

#include "engine/base/types.h"

namespace GameCoreData {

// A damped spring. An ideal one stops when it reaches its goal; others can swing past it.
class t_spring {
public:
    void SetParams(float stiffness);  // with critical damping
    void SetParams(float stiffness, float damping);
    void SetThreshold(float distance, float speed);  // below both limits it jumps to the goal
    void SetMaxV(float speed) { max_v_ = speed; }    // only limits upward speed; 0: no limit
    void SetIdealSpring(bool ideal) { ideal_ = ideal; }

    void SetInitValue(float x);                     // at rest
    void SetNow(float x) { cur_x_ = goal_x_ = x; }  // keeps the speed
    void Set(float x) { cur_x_ = x; }
    void SetGoal(float x) { goal_x_ = x; }
    void AddGoal(float dx) { goal_x_ += dx; }
    void SetV(float speed) { v_ = speed; }
    void ScrollFix() { SetInitValue(cur_x_); }  // stops at the current value

    float Get() const { return cur_x_; }
    float GetGoal() const { return goal_x_; }
    bool IsMoving() const { return cur_x_ != goal_x_; }
    bool Update(float dt);  // false: it was already at rest

private:
    float ks_ = 1, kd_ = 2;
    float cur_x_ = 0, goal_x_ = 0, v_ = 0, max_v_ = 0;
    float threshold_x_ = 0.001f, threshold_v_ = 1e10f;
    bool ideal_ = true;
};

// Moves at a constant speed.
class t_springlinear {
public:
    void SetParams(float speed) { speed_ = speed; }
    void SetInitValue(float x) { cur_x_ = goal_x_ = x; }
    void SetNow(float x) { SetInitValue(x); }
    void Set(float x) { cur_x_ = x; }
    void SetGoal(float x) { goal_x_ = x; }
    float Get() const { return cur_x_; }
    float GetGoal() const { return goal_x_; }
    void Update(float dt);

private:
    float speed_ = 1, cur_x_ = 0, goal_x_ = 0;
};

// The movement of a camera. It never passes its goal, and its speed stays within limits, so that it doesn't
// creep towards the end.
class t_stiffvectorspring {
public:
    void SetParams(float stiffness, float damping);
    void SetMinV(float speed) { min_v_ = speed; }
    void SetMaxV(float speed) { max_v_ = speed; }  // 0: no limits, neither lower nor upper

    void SetInitValue(Vec2 p);
    void Set(Vec2 p) { cur_x_ = p; }
    void SetGoal(Vec2 p);  // also turns the speed towards the goal
    Vec2 Get() const { return cur_x_; }
    Vec2 GetGoal() const { return goal_x_; }
    float GetVelocity() const { return v_.Length(); }
    bool IsMoving() const { return (cur_x_ - goal_x_).Length() >= 0.00001f; }
    void Update(float dt);

private:
    void ClampV();

    float ks_ = 1, kd_ = 1, min_v_ = 0, max_v_ = 0;
    float time_at_goal_ = 0;
    Vec2 cur_x_, goal_x_, v_;
};

}  // namespace GameCoreData
