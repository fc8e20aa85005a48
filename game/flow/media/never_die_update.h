// Runs in every frame, even while the map is inactive. It plays the sounds that all windows share and calls
// the part of the map's work that must not stop.
#pragma once

#include <map>
#include <string_view>

#include "game/flow/media/sounds.h"

// The map's work for every frame, also while its object is inactive. Defined by the map.
void MapNeverDieUpdate();

// The component of the object "NeverDieUpdate".
class NeverDieUpdate : public Component {
public:
    static constexpr int kFrameOrder = 10;  // before all other components

    void Play(std::string_view snd_name);  // "audio_btnclick"; unknown names are ignored

    void Awake() override;
    void Update() override { MapNeverDieUpdate(); }

private:
    std::map<std::string_view, AudioListSource> sounds_;
};
