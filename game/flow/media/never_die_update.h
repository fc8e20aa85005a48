// Works in every frame, whatever else sleeps: it plays the sounds that all windows share and does the map's
// share of work that must not stop.
#pragma once

#include <map>
#include <string_view>

#include "game/flow/media/sounds.h"

// What the map does in every frame, also while its object is inactive. The map defines it.
void MapNeverDieUpdate();

// On the object "NeverDieUpdate".
class NeverDieUpdate : public Component {
public:
    static constexpr int kFrameOrder = 10;  // before everybody else

    void Play(std::string_view snd_name);  // "audio_btnclick"; an unknown name stays silent

    void Awake() override;
    void Update() override { MapNeverDieUpdate(); }

private:
    std::map<std::string_view, AudioListSource> sounds_;
};
