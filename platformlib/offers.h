// Offers that come and go: each one that is asked for ends, so that nobody waits for it for ever.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "platformlib/zevro.h"

class Offers {
public:
    enum Kind { Ready = 1, Open, Action, Dismiss, Close, Fail, NoEntry };
    struct Event {
        Kind kind;
        std::string placement, action;
    };

    // `action`: what the player accepts, empty for an offer that is only looked at.
    void Show(const std::string& placement, const std::string& action);
    void Miss(const std::string& placement) { queue_.push_back({NoEntry, placement, ""}); }

    std::vector<Event> Next();  // what happens in this frame: one step of every offer

private:
    std::deque<Event> queue_;
};
