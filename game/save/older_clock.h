// Earlier games had a clock of their own: if the device's date was set back, it went on from the last visit.
#pragma once

namespace GameCoreData {

// Moves the saved dates back by the seconds that this clock was ahead. Otherwise presents, boxes and hunts would
// wait until the device reaches them.
void ReturnToDeviceClock(double ahead);

}  // namespace GameCoreData
