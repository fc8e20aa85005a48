// Progress that an older version of the game wrote: the player gets what has become new since, and what was
// taken out of the game doesn't stay behind.
#pragma once

void BringProgressUpToDate();  // right after it was read
