// A player in the middle of the game: every saved field differs from what a new game starts with.
#pragma once

void MakeRichPlayer();
