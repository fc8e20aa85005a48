// How often the player may watch a rewarded advert: four times a day, with longer and longer pauses.
#pragma once

namespace GameCoreData {

double AdsGetTimeUntilAvailable();  // in seconds; 0: now
void AdsWasUsed();                  // the player has watched one

}  // namespace GameCoreData
