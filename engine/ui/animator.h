// Plays the clips that a template wrote for an object: key tracks over placement, alpha, tint or a
// component's number, and calls at their times. The game's rules wait for some of these calls, so they always
// come: also when the object is hidden or off screen, and whatever ends a clip early delivers the rest of
// them at once.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

// A moment of a clip: a value that one property reaches there, a call, or both.
struct ClipKey {
    float time = 0;             // seconds of game time from the clip's start
    std::string target = {};    // path below the animator's object; empty: itself
    std::string property = {};  // see Animator::CanMove
    std::string value = {};     // as a template writes it; numbers in it glide from key to key
    std::string call = {};      // an operation
};

struct Clip {
    std::string name = {};  // its trigger
    bool loop = false;
    bool plays_when_shown = false;
    std::string flag = {};  // begins when this flag is set, and ends with it
    std::vector<ClipKey> keys = {};
};

class Animator : public Component {
public:
    std::vector<Clip> clips;  // complete before one plays; keys in the order of time

    // Starts a clip from its beginning. False when there is none of this name or the object is inactive: then
    // its calls will not come, so don't wait for them. Templates:
    // press="Trigger(TAP)".
    bool Trigger(std::string_view name);
    void SetFlag(std::string_view name, bool value);     // cheap to repeat; inactive objects know it too
    void SetNumber(std::string_view name, float value);  // "SPEED" scales time; 100000 jumps to the end
    void Stop();                                         // every clip
    bool IsPlaying(std::string_view name) const;

    void DestroyObject() { object.Destroy(); }  // an effect ends itself: <Key t="1" call="Destroy"/>

    void PlayShown();  // the clips that start by themselves when they are seen
    void OnEnable() override;
    void OnDisable() override;

    // Whether a key can say this. The property is at, scale, size, turn, alpha, color, or a component's
    // number: "MapEclipse.Frame".
    static bool CanMove(std::string_view property, std::string_view value);

    static void StepAll();  // by the frame alone

private:
    struct Playing;
    void Play(const Clip& clip);
    template <class Which>
    void End(Which which);  // delivers what is left of their calls
    void Advance(float passed);

    std::vector<std::shared_ptr<Playing>> playing_;
    std::set<std::string, std::less<>> flags_;  // those that are set
    float speed_ = 1;
};
