// Finds the texts of a level and chooses its drops.
#pragma once

#include <optional>

#include "game/match3/rules/level_text.h"

namespace BoardLevels {

struct Loaded {
    Match3::Level level;
    std::optional<Match3::Drops> drops;  // without them new pieces are left to chance
};

// `drops`: the number of a sequence, easy ones first; -1 chooses by how often the level should be hard.
std::optional<Loaded> Load(int level_id, bool is_blast, int drops);

int FailRate(int level_id);  // per cent of tries

}  // namespace BoardLevels
