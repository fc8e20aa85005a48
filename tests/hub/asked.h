// What the hub asked of the rest of the game, and the answers that a test prepares for it.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/log.h"

struct Asked {
    std::map<std::string, std::string> texts;  // tables by name: texts["tasks_data"] = "<Data>...</Data>"
    std::set<std::string> read;                // the tables asked for
    std::vector<std::string> calls;            // "report_item_earn(gold, 3)", in order
    int ho_level = 0, m3_level = 0;
    bool glue = true;  // the platform's glue has started
    int friends = 0;
    int bundles_needed = 0;
    std::string payload, locale;

    bool Called(const std::string& call) const;  // exactly so, at any time
};
inline Asked asked;

// The warnings and errors that the log gets as long as this lives.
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
