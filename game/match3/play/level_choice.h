// Which level of a board is played next.
#pragma once

#include <vector>

// By the player's wins there: in the Sorting Cellar one after the other, and after the last one any; in a lair the
// creature's list, over and over. 0: there is none.
int ChooseLevel(int place);

// Levels that can be drawn after the last one: no beginners' levels, no lessons.
std::vector<int> RandomLevels(int last_level, const std::vector<int>& excluded);

// What the briefing offers for the next board in the cellar: nothing where a lesson needs the board as it is.
std::vector<int> BoostersForNextBoard();
inline constexpr int kRocketLesson = 3;  // this level begins in the briefing, with a rocket as a gift
inline constexpr int kGiftColumn = 3, kGiftRow = 4;
bool IsRocketLessonNext();

void RandomLevelWon();  // the next one is drawn anew
