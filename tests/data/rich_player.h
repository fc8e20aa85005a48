// Sets every saved field to a value that differs from a new game.
#pragma once

void MakeRichPlayer();
