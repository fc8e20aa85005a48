// The game's music: the map's theme, short teasers that lead back to it, and a track for each level. One of
// them plays at a time; changes are cross-faded.
#pragma once

#include <string_view>

#include "engine/scene/component.h"
#include "game/data/tools/springs.h"

enum class MusicID {
    empty,
    main,
    teaser1,
    teaser2,
    teaser3,
    teaser4,
    H1,
    H2,
    H3,
    H4,
    H5,
    H6,
    H7,
    H8,
    H9,
    H10,
    H11,
    H12,
    H13,
    H14,
    H15,
    H16,
    H17,
    H18,
    H19,
    H20
};

template <>
struct ValueParser<MusicID> {
    static std::string Kind() { return "empty|main|teaser1...4|H1...20"; }
    static bool Read(std::string_view text, const FindReference&, MusicID& value);
};

// The component of the object "MUSIC".
class Music : public Component {
public:
    void MusicSwitchTo(MusicID music_id);
    void MusicTrailerStart() { MusicSwitchTo(MusicID::empty); }  // trailers have their own sound
    void Mute() { volume_.SetGoal(0); }
    void UnMute() { volume_.SetGoal(1); }

    void Awake() override;
    void Update() override;

private:
    void PlayTracks();  // of the current music
    void UpdateVolume();

    MusicID music_id_ = MusicID::empty;
    float main_theme_in_ = 0;        // seconds until the theme returns; 0: it doesn't return
    GameCoreData::t_spring volume_;  // 0 while muted
    uint64_t revision_ = 0;          // Assets::Revision when the tracks were started
};
