// Which tutorials come with a board.
#pragma once

#include "game/match3/play/lesson_table.h"

// The lesson that belongs to this level; null: none.
const Lesson* LessonOf(int level_id, bool blast);

// Also those about the topics that no earlier level contains.
std::vector<const Lesson*> AllLessonsOf(int level_id, const Match3::Level& level);
