// The time that a search has, and how it is shown: digits, ticks, and a red glow when it gets short.
#pragma once

#include "game/data/springs.h"
#include "game/flow/media/sounds.h"
#include "game/hidden_object/ho_feature.h"

class HOClock : public HOFeature {
public:
    explicit HOClock(HOManager& ho);

    void Start();  // a new search, by what it asks for
    void Add(float more) { left_ += more; }
    void SetLeft(float left) { left_ = left; }
    float Left() const { return left_; }
    float Played() const { return played_; }  // seconds
    void HOPlayTimeUpdate();                  // every frame of play
    void UpdateTimer();
    int HOOverclick();  // guessing costs so many seconds

private:
    float left_ = 0, played_ = 0;
    bool is_red_ = false;
    int ticked_ = -1;        // the last second that ticked
    double fast_until_ = 0;  // an anomaly doubles its speed
    int penalties_ = 0;
    double penalties_end_ = 0;
    GameCoreData::t_spring red_glow_;
    std::vector<AudioListSource> audio_over_, audio_short_;
    AudioListSource audio_penalty_;
};
