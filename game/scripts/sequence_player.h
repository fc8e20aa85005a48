// Plays the sequences, one at a time; the first that can begin has priority. However a sequence ends (last
// line, condition, timeout or quit), the player is free afterwards: the pointer closes, and blocks and locks
// are removed.
#pragma once

#include "engine/scene/component.h"
#include "game/scripts/sequence.h"

// In the map's scene, on the same object as the SequenceSteps.
class SequencePlayer : public Component {
public:
    static constexpr int kFrameOrder = 1500;  // after the map, the levels and their windows

    static inline bool tells_story = true;  // tests can switch the sequences off

    void Awake() override;
    void Update() override;

    const std::string& Playing() const;  // the running sequence's name; empty: none

private:
    Routine Play(size_t index);
    void End(bool is_over);
    bool Holds(const SequenceCondition& condition) const;
    bool MayBegin(const Sequence& sequence) const;
    Answer Ask(const SequenceCall& call) const;

    std::vector<Sequence> sequences_;
    const Sequence* playing_ = nullptr;
    RunningRoutine routine_;
};
