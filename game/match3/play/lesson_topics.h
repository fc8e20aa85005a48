// What lessons on boards can be about, and the move that shows it on a board.
#pragma once

#include <string_view>

#include "game/match3/play/lesson_table.h"

bool IsTopic(std::string_view name);
bool IsIn(const Match3::Level& level, std::string_view topic);  // on its first field, where lessons are given

// Completes a step of a lesson about a topic: chooses the cells, and places the words beside them. If no move
// can show it, the player only looks at it.
LessonStep CompleteStep(LessonStep step, std::string_view topic, const Match3::Board& board);
