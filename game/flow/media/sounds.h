// Sounds of windows and levels: lists of clips that belong to an object. A clip is loaded when it is first
// played, and released soon after its last user has freed it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/sound/sound.h"

// Counts the users of each clip. On the object "AudioClipManager"; without that object clips stay in memory.
class AudioClipManager : public Component {
public:
    static void Create(std::string_view ac_name);  // adds a user
    static void Remove(std::string_view ac_name);  // removes a user

    void Update() override;
};

// A list of clips, of which Play starts one. Looping sounds end when the list is destroyed.
class AudioListSource {
public:
    AudioListSource() = default;
    ~AudioListSource();
    AudioListSource(AudioListSource&&) = default;  // for vectors

    void Add(std::string_view fname);
    void Play(int force_id = -1);  // -1: a random clip; an index beyond the last: the first clip
    void Stop();
    void StepLoop();  // every frame while it may loop: the player can switch sounds off and on
    bool IsPlaying() const;
    void SetLoop(bool B) { loop_ = B; }
    void SetVolume(float volume);
    void Free();  // lets its clips leave memory; Play loads them again

private:
    void Silence();

    struct AudioListSourceItem {
        std::string name;
        Voice voice;           // the clip as it plays
        bool created = false;  // this list counts as a user of the clip
    };
    std::vector<AudioListSourceItem> Record;
    float volume_ = 1;
    bool loop_ = false, loops_now_ = false;  // also while sounds are off
};

// An AudioListSource for templates. It plays when its object appears, or when Play is called.
class AudioGameSource : public Component {
public:
    std::vector<std::string> sound_name;
    bool PlayOnAwake = true, Loop = false;
    float init_volume = 1;
    float UnloadInTime = 0;  // seconds after playing until its clips are freed; 0: never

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
