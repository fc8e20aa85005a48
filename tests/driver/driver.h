// Plays the real game without a screen, on its own clock, the way a player would: taps, drags, keys, waits.
//
//     Driver game({.app = {.width = 720, .height = 1280}, .scene = "gallery"});
//     EXPECT_TRUE(game.Tap("WndYesNo/H/root/btn_root/button_yes"));
//     EXPECT_TRUE(game.WaitUntil([] { return !Elements::IsShown("Windows", "WndYesNo"); }));
//     game.SavePicture("after.png");
//
// A process plays once: what a restart finds is seen by the next one (tests/driver/session.h). What can't be
// done is told in the log and answered with false.
#pragma once

#include <functional>
#include <string_view>

#include "engine/input/input.h"
#include "engine/scene/object.h"
#include "game/program.h"

class Driver {
public:
    static constexpr double kNoon = 63934401600;  // 12 January 2027, on the clock that counts from the year 1

    // Whether the first evening happens: its film, its lessons. Most look at something else.
    static inline bool tells_story = false;

    // Called when a game is over, while all that it remembers is still there.
    static inline std::function<void()> at_the_end;

    // The app is headless in any case.
    explicit Driver(Program::Options options, double wall = kNoon);
    ~Driver();

    // ---- Time. Frames are a sixtieth of a second long.
    void Play(double seconds);
    bool WaitUntil(const std::function<bool()>& condition, double seconds = 20);  // false: it never came
    bool WaitFor(std::string_view path, double seconds = 20);                     // until it can be seen
    void JumpClock(double seconds);  // the device has slept; below 0: somebody set its clock back

    // ---- A player's hands. Places are pixels from the lower left corner.
    bool Tap(std::string_view path);  // on its middle; false when something covers it
    void Tap(Vec2 place);
    void Touch(Input::Event::Kind kind, Vec2 place, int finger = 0);  // FingerDown, FingerMove or FingerUp
    void Drag(Vec2 from, Vec2 to, double seconds = 0.3);
    void Pinch(Vec2 middle, float from, float to, double seconds = 0.3);  // two fingers, so far apart
    void Wheel(float notches);
    void Press(Key key);
    void Type(std::string_view text);
    void Resize(int width, int height);

    // ---- What can be seen
    static Vec2 PlaceOf(Object object);  // its middle, in pixels
    bool SavePicture(const Files::Path& png);
    bool Running() const { return running_; }  // until the game ends itself

private:
    void Frame();

    static constexpr double kFrame = 1.0 / 60;
    bool running_ = false;
};
