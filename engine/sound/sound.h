// Sounds and music. Clips load when they are first played; without a sound device everything goes on silently.
// A volume v from 0 to 1 plays at gain sqrt(v).
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// One playing of a clip. A handle: it tests as false once the clip has ended.
class Voice {
public:
    Voice() = default;
    explicit operator bool() const;
    void SetVolume(float volume);
    void Stop();

private:
    friend class Mixer;
    uint32_t id_ = 0;
};

namespace Sound {

Voice Play(std::string_view clip, float volume = 1, bool loop = false);   // an unknown clip stays silent
bool Has(std::string_view clip);
void Release(std::string_view clip);                 // frees its memory; the next Play loads it again
void SetMuted(bool muted);

}  // namespace Sound

// Music plays in named groups. A snapshot says how loud each group is; changing it cross-fades within a second.
namespace Music {

void Play(std::string_view group, std::string_view track, bool loop = true);  // replaces the group's track
void Stop(std::string_view group);
bool Playing(std::string_view group);
void Define(std::string_view snapshot, std::string_view group, float volume);
void Show(std::string_view snapshot, float seconds = 1);
const std::string& Shown();
void SetVolume(float volume);                        // of all music

}  // namespace Music
