// How the map comes to life: it reads the progress while it wakes, waits behind the loading screen, and takes
// over when that has gone.
#pragma once

#include "game/map/feature.h"

class MapStartup : public MapFeature {
public:
    using MapFeature::MapFeature;

    bool GameStartedFlag = false;  // the loading screen has gone
    bool LoadStarted = false;      // what was in the air when the game was left goes on

    void Awake();
    void Start();
    bool HasTakenOver();   // asked every frame: takes over as soon as it can
    void StepLoadStart();  // once, in the frame after that

    // The device's clock was set back: what was paid "tomorrow" would not come again until then.
    static void ForgetFuture();

private:
    static void ReadOffers();
    void SetGameStartedFlag();
};
