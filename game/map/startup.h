// Starts the map: loads the progress when the map is created, waits behind the loading screen, and begins
// play when that has gone.
#pragma once

#include "game/map/feature.h"

class MapStartup : public MapFeature {
public:
    using MapFeature::MapFeature;

    bool GameStartedFlag = false;  // the loading screen has gone
    bool LoadStarted = false;      // interrupted rewards and trailers have been resumed

    void Awake();
    void Start();
    bool HasTakenOver();   // called every frame; true once the map is in play
    void StepLoadStart();  // once, in the next frame

private:
    static void ReadOffers();
    void SetGameStartedFlag();
};
