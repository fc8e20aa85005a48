// Plays the clips that a template wrote for an object: key tracks over placement, alpha, tint or a component's number,
// and calls at their times. The game's rules wait for some of these calls, so they always come: also when the object is
// hidden or off screen, and whatever ends a clip early delivers the rest of them at once.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

struct ClipKey {
    float time = 0;                            // seconds of game time from the clip's start
    std::string target;                        // path below the animator's object; empty: itself
    std::string property;                      // at, scale, turn, alpha, color, size, or "Component.field"
    std::string value;
    std::string call;                          // an operation, at that time
};

struct Clip {
    std::string name;                          // its trigger
    bool loop = false;
    bool plays_when_shown = false;
    std::string flag;                          // loops while this flag is set
    std::vector<ClipKey> keys;
};

class Animator : public Component {
public:
    static constexpr int kTurn = 900;

    void Add(Clip clip);
    void Trigger(std::string_view name);       // starts a clip from its beginning; unknown names are ignored
    void SetFlag(std::string_view name, bool value);
    void SetNumber(std::string_view name, float value);  // "SPEED" scales time; 100000 jumps to the end
    void Stop();                               // every clip
    void StopLoops();                          // only those that repeat
    bool IsPlaying(std::string_view name) const;

    void OnDisable() override;

    static void StepAll();                     // by the frame alone

private:
    struct Playing;
    std::vector<Clip> clips_;
    std::vector<Playing> playing_;
    float speed_ = 1;
};
