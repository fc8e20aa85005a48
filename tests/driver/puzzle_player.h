// Plays the puzzles like somebody who sees the screen, remembers everything and uses fingers.
#pragma once

#include <string>

#include "tests/driver/driver.h"

// Makes a move in the puzzle that is being played, and says which; empty if there is none.
std::string PlayPuzzle(Driver& game);
