// Plays the sequences: one at a time, the first that may. Whatever ends one (its last line, a condition, a
// patience that runs out, a quit) leaves the player free: the pointer closes, blocks and locks are taken
// back.
#pragma once

#include "engine/scene/component.h"
#include "game/scripts/sequence.h"

// In the map's scene, on the object of the steps.
class SequencePlayer : public Component {
public:
    static constexpr int kFrameOrder = 1500;  // after the map, the levels and their windows

    static inline bool tells_story = true;  // whoever tries something else switches it off

    void Awake() override;
    void Update() override;

    const std::string& Playing() const;  // its name; empty: none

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
