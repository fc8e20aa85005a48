// Finds the texts of a level and chooses its drops.
#pragma once

#include <optional>
#include <string>

#include "game/match3/rules/level_text.h"

namespace BoardLevels {

struct Loaded {
    Match3::Level level;
    Match3::Drops drops = {};  // without them new pieces are left to chance
    int number = 0;            // of the sequence, easy ones first
    std::string name = {};     // of it: "easy_0"
};

// `drops`: the number of a sequence, and after the last one they begin anew; -1 chooses by how often the level
// should be hard.
std::optional<Loaded> Load(int level_id, bool is_blast, int drops);

int FailRate(int level_id);  // per cent of tries

}  // namespace BoardLevels
