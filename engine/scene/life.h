// Tells whether something that may be destroyed at any time is still there. The thing itself
// owns a `Life`; what refers to it keeps a `LifeMark`, which costs one comparison to test and never dangles.
#pragma once

#include <cstdint>

class LifeMark;

class Life {
public:
    Life();
    ~Life() { End(); }
    Life(const Life&) = delete;
    Life& operator=(const Life&) = delete;

    void End();  // from now on every mark of it is dead
    bool Ended() const { return !slot_; }

private:
    friend class LifeMark;
    struct Slot {
        uint32_t generation = 1;
        Slot* next_free = nullptr;
    };
    static Slot* free_slots;  // slots are used again, their memory is never given back
    Slot* slot_;
    uint32_t generation_;
};

class LifeMark {
public:
    LifeMark() = default;
    explicit LifeMark(const Life& life) : slot_(life.slot_), generation_(life.generation_) {}
    bool Alive() const { return slot_ && slot_->generation == generation_; }
    friend bool operator==(const LifeMark&, const LifeMark&) = default;

private:
    const Life::Slot* slot_ = nullptr;
    uint32_t generation_ = 0;
};
