// Values that move towards a goal: window slides, scroll positions, counters, cameras. The owner steps them
// once a frame. A frame counts at most 0.1 s, in parts of at most 0.01 s, so that a slow frame never makes
// them jump.
#pragma once

#include "engine/base/types.h"

namespace GameCoreData {

// The ordinary spring. An ideal one stops at its goal the moment it reaches it; another may swing past.
class t_spring {
public:
    void SetParams(float stiffness);  // and the least damping that never swings
    void SetParams(float stiffness, float damping);
    void SetThreshold(float distance, float speed);  // closer and slower than this it jumps to the goal
    void SetMaxV(float speed) { max_v_ = speed; }    // upwards alone; 0: no limit
    void SetIdealSpring(bool ideal) { ideal_ = ideal; }

    void SetInitValue(float x);                     // there, and at rest
    void SetNow(float x) { cur_x_ = goal_x_ = x; }  // there, and the speed stays
    void Set(float x) { cur_x_ = x; }
    void SetGoal(float x) { goal_x_ = x; }
    void AddGoal(float dx) { goal_x_ += dx; }
    void SetV(float speed) { v_ = speed; }
    void ScrollFix() { SetInitValue(cur_x_); }  // stops where it is

    float Get() const { return cur_x_; }
    float GetGoal() const { return goal_x_; }
    bool IsMoving() const { return cur_x_ != goal_x_; }
    bool Update(float dt);  // false: it was at rest

private:
    float ks_ = 1, kd_ = 2;
    float cur_x_ = 0, goal_x_ = 0, v_ = 0, max_v_ = 0;
    float threshold_x_ = 0.001f, threshold_v_ = 1e10f;
    bool ideal_ = true;
};

// Moves at one speed, whatever the frame.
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

// A camera's place. It never passes its goal, and once it moves it keeps within the limits of speed, so that
// it arrives soon and without creeping.
class t_stiffvectorspring {
public:
    void SetParams(float stiffness, float damping);
    void SetMinV(float speed) { min_v_ = speed; }
    void SetMaxV(float speed) { max_v_ = speed; }  // 0: no limits at all

    void SetInitValue(Vec2 p);
    void Set(Vec2 p) { cur_x_ = p; }
    void SetGoal(Vec2 p);  // the speed turns towards it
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
