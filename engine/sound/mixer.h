// Adds up all sounds and music. It knows no device: `Mix` returns the next samples, `Skip` lets time pass
// without them. Not for several threads at once.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

inline constexpr int kMixerRate = 48000;  // samples a second

struct Sample {
    float left = 0, right = 0;
};

class SoundSource {
public:
    virtual ~SoundSource() = default;
    virtual size_t Read(Sample* out, size_t count) = 0;  // fewer than `count`: it has ended
    virtual size_t Skip(size_t count) = 0;               // the same, unheard
};

// A short sound, decoded as a whole; many may play it at once.
using Samples = std::vector<Sample>;

class Mixer {
public:
    static constexpr size_t kMostVoices = 64;

    uint32_t Play(std::shared_ptr<const Samples> clip, float volume, bool loop);  // 0: too many play already
    bool Plays(uint32_t voice) const;
    void SetVolume(uint32_t voice, float volume);
    void Stop(uint32_t voice);

    void PlayMusic(std::string_view group, std::unique_ptr<SoundSource> track);  // none: falls silent
    bool PlaysMusic(std::string_view group) const;
    void FadeMusic(std::string_view group, float volume, float seconds);

    float music_volume = 1;

    void Mix(Sample* out, size_t count);
    void Skip(size_t count);
    uint64_t Now() const { return now_; }  // samples so far

private:
    // A source on its way into the sum. Its gain never jumps, or one would hear a click.
    struct Part {
        std::unique_ptr<SoundSource> source;
        float gain = -1;  // at the end of the last piece; below 0: none yet
        bool leaving = false, ended = false;

        void AddTo(Sample* out, size_t count, float goal);
        void Skip(size_t count);
        bool Plays() const { return source && !leaving && !ended; }
    };
    struct Voice {
        uint32_t id;
        float volume;
        Part part;
    };
    struct Group {
        Part track;
        float from = 0, to = 0;        // volumes of the running fade
        double fade = 1, seconds = 0;  // how much of it is over, and how long it takes

        float Volume() const;
        void Pass(size_t count);
    };

    std::vector<Voice> voices_;
    std::map<std::string, Group, std::less<>> groups_;
    std::vector<Part> leaving_;  // tracks that another one has replaced
    uint32_t last_voice_ = 0;
    uint64_t now_ = 0;
};
