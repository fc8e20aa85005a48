// Keeps the progress in step with its copy in the cloud, so that the player can go on on another device. A
// conflict is settled by the first report after it: what lies in the progress file then is the copy for all.
#pragma once

#include <string>
#include <string_view>

#include "game/platform/bindings/hub.h"

class OtherSave;

class CloudCopy {
public:
    explicit CloudCopy(qorn::NativeLobbex& hub) : hub_(hub) {}

    void Report();  // the progress file may be copied as it is now

    // The player has gone on elsewhere. False: that progress can't be taken, and this one goes on.
    bool Deliver(std::string_view folder);

    // The player has gone on here and elsewhere. Settle decides when the map is free; true: it had to.
    void Conflict(std::string_view folder);
    bool Settle();

    void Reset();  // a new player begins

    // In this frame somebody else begins to play on this device.
    void ChangePlayer();

private:
    static void LoadMapAgain();
    bool GoOnAs(OtherSave& other) const;
    static bool KeepOurs(const OtherSave& other);

    qorn::NativeLobbex& hub_;
    std::string conflict_;         // the progress from elsewhere, until Settle
    uint64_t player_changed_ = 0;  // in this frame
    bool may_report_ = true;       // false: the copy holds what this progress must not replace
};
