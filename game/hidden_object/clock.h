// The time limit of a search, and its display: digits, ticking, and a red glow when time is short.
#pragma once

#include "game/data/tools/springs.h"
#include "game/flow/media/sounds.h"
#include "game/hidden_object/ho_feature.h"

class HOClock : public HOFeature {
public:
    static constexpr int kMoreSeconds = 45;  // that a chronometer brings

    explicit HOClock(HOManager& ho);

    void Start();  // sets the limit for the new search
    void Add(float more) { left_ += more; }
    void SetLeft(float left) { left_ = left; }
    float Left() const { return left_; }
    float Played() const { return played_; }  // seconds
    void HOPlayTimeUpdate();                  // called every frame during play
    void UpdateTimer();
    int HOOverclick();  // takes time off for random tapping; returns the seconds

private:
    float left_ = 0, played_ = 0;
    bool is_red_ = false;
    int ticked_ = -1;        // the last second for which a tick was played
    double fast_until_ = 0;  // until then an anomaly makes time run twice as fast
    int penalties_ = 0;
    double penalties_end_ = 0;
    GameCoreData::t_spring red_glow_;
    std::vector<AudioListSource> audio_over_, audio_short_;
    AudioListSource audio_penalty_;
};
