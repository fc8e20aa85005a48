// Which of several devices' progresses goes on. Each copy in the street has a revision and names those that it goes
// on from; so one sees whether another device has just played on, or both have.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platformlib/hub/street.h"

// Where this device stands with a player's progress.
struct Standing {
    std::string revision;            // the copy that it last sent or took
    std::vector<std::string> older;  // those before, the newest first
    uint32_t check = 0;              // of the progress as it was then

    bool Knows(const std::string& other) const;
    void GoOnFrom(const SavedCopy& copy);  // that one's past is ours, too
    void Become(const std::string& next, uint32_t its_check);
};

struct Verdict {
    enum class Kind { Nothing, Send, Take, Conflict } kind = Kind::Nothing;
    std::optional<House> other;
};
// `houses`: all of the street. `check`: of the progress as it is now; 0: there is none yet.
Verdict Judge(const Standing& standing, uint32_t check, const std::string& player, const std::string& device,
              const std::vector<House>& houses);
