// Sounds and music. Clips load when they are first played, from any open bundle. Without a sound device, and
// in a run without a screen, everything goes on silently: what plays ends after its length.
// A volume v from 0 to 1 plays at gain sqrt(v).
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// One playing of a clip. A handle: it tests as false once the clip has ended.
class Voice {
public:
    Voice() = default;
    explicit Voice(uint32_t id) : id_(id) {}
    explicit operator bool() const;
    void SetVolume(float volume);
    void Stop();

private:
    uint32_t id_ = 0;
};

namespace Sound {

Voice Play(std::string_view clip, float volume = 1, bool loop = false);  // an unknown clip stays silent
bool Has(std::string_view clip);
void Release(std::string_view clip);  // frees its memory; the next Play loads it again
void Pause(bool paused);              // music too: the program is in the background

}  // namespace Sound

// Music plays in named groups, side by side. A snapshot says how loud each group is (0 unless defined);
// changing it cross-fades at equal power, so two tracks started in the same frame can pass into each other in
// step.
namespace Tracks {

void Play(std::string_view group, std::string_view track, bool loop = true);  // replaces the group's track
void Stop(std::string_view group);
bool Playing(std::string_view group);
void Define(std::string_view snapshot, std::string_view group, float volume);
void Show(std::string_view snapshot, float seconds = 1);
const std::string& Snapshot();
void SetVolume(float volume);  // of all music

}  // namespace Tracks
