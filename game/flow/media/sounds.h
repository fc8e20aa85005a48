// Sounds of windows and levels: lists of clips that belong to an object, each loaded when it is first played
// and released a little after its last user is done with it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/sound/sound.h"

// Counts who uses a clip. On the object "AudioClipManager"; without it clips stay in memory.
class AudioClipManager : public Component {
public:
    static void Create(std::string_view ac_name);  // one user more
    static void Remove(std::string_view ac_name);  // one less

    void Update() override;
};

// A few clips that say the same thing in different words, or one after the other. Ends with its owner.
class AudioListSource {
public:
    AudioListSource() = default;
    ~AudioListSource();
    AudioListSource(AudioListSource&&) = default;  // some are kept in vectors

    void Add(std::string_view fname);
    void Play(int force_id = -1);  // -1: any; beyond the last one: the first
    void Stop();
    bool IsPlaying() const;
    void SetLoop(bool B) { loop_ = B; }
    void SetVolume(float volume);
    void Free();  // its clips may leave memory; they load again when played

private:
    struct AudioListSourceItem {
        std::string name;
        Voice voice;           // playing it
        bool created = false;  // counted as a user
    };
    std::vector<AudioListSourceItem> Record;
    float volume_ = 1;
    bool loop_ = false;
};

// The same, written into a template: plays by itself when it appears, or when told.
class AudioGameSource : public Component {
public:
    std::vector<std::string> sound_name;
    bool PlayOnAwake = true, Loop = false;
    float init_volume = 1;
    float UnloadInTime = 0;  // its clips are freed so long after playing; 0: never

    void Play(int force_id = -1);
    bool IsPlaying() const { return lists_.IsPlaying(); }
    void Stop() { lists_.Stop(); }
    void SetVolume(float volume) { lists_.SetVolume(volume); }

    void Awake() override;
    void Update() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    AudioListSource lists_;
    float unload_in_ = 0;
    int current_frame_ = 0;
};
