// Using items of the bag, and food against missing energy.
#pragma once

#include <string>

inline constexpr int kSnacks = 1;  // the group of what gives energy, in the bag and in the shop

bool HasSnacks();
std::string TimeUntilRested(int energy);  // until there is so much by itself: "00:12:40"

// One of them is gone, the errand that waited for it is done, and the progress is saved. False: it isn't
// held, or would do nothing now.
bool UseOne(int item_id);
bool EndsErrand(int item_id);  // somebody waits for the player to eat it
