// The four clocks. They are never mixed: a rule names the one it means.
//   Frame   seconds that this frame counts, scaled; at most 0.1 s before scaling, never 0
//   Game    seconds of play so far, scaled: stands still in a pause
//   Real    seconds since the start, whatever the scale
//   Wall    local time of day and date; goes on while the device sleeps
// All of them stand still within a frame. Inside a fixed step Frame and Game are the step's own.
#pragma once

#include <cstdint>
#include <functional>

namespace Time {

float Frame();
float FrameReal();  // as Frame, unscaled
double Game();
double Real();
double Wall();      // seconds since 1 January of the year 1, local time
int64_t WallUtc();  // seconds since 1 January 1970, UTC
uint64_t FrameNumber();
uint64_t StepNumber();  // of fixed steps so far

void SetScale(float scale);  // 1 plays, 0 pauses, 20 is the developers' fast play
float Scale();

inline constexpr float kStep = 0.02f;  // a fixed step

// Where time comes from. Tests and the driver put their own source in place.
struct Reading {
    double steady = 0;  // seconds that never run back; they count sleep
    double wall = 0;    // seconds since 1 January of the year 1, local time
    int64_t utc = 0;    // seconds since 1970
};
void SetSource(std::function<Reading()> source);

// Called by the frame alone.
void BeginFrame();
int StepsDue();  // fixed steps that this frame owes
void EnterStep();
void LeaveSteps();

}  // namespace Time
