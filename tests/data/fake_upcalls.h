// Stands in for the rest of the game: records the calls of game/data, and returns answers set by a test.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/log.h"

struct FakeUpcalls {
    std::map<std::string, std::string> texts;  // tables by name: texts["tasks_data"] = "<Data>...</Data>"
    std::set<std::string> read;                // tables that were loaded
    std::vector<std::string> calls;            // all calls in order, such as "report_item_earn(gold, 3)"
    int ho_level = 0, m3_level = 0;
    bool glue = true;  // whether the platform's glue has started
    int friends = 0;
    int bundles_needed = 0;
    std::string payload, locale;

    bool Called(const std::string& call) const;  // true if exactly this call was made
};
inline FakeUpcalls upcalls;

// Collects the log's warnings and errors during its lifetime.
class Complaints {
public:
    Complaints()
        : listener_(Log::Listen([this](Log::Kind kind, std::string_view line) {
              if (kind != Log::Kind::Info) text_ += std::string(line) + "\n";
          })) {}
    ~Complaints() { Log::Forget(listener_); }
    Complaints(const Complaints&) = delete;

    const std::string& Text() const { return text_; }

private:
    std::string text_;
    int listener_;
};
