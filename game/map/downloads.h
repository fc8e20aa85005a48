// Fetches the large bundles that this device lacks, one after the other, while the player is in the game. What has
// come can be used at once. What breaks off goes on where it stopped; after a failure the next try waits longer.
#pragma once

#include <string_view>

#include "game/map/feature.h"

class MapDownloads : public MapFeature {
public:
    using MapFeature::MapFeature;

    void Start();  // once the map is in play
    void Step();   // every frame: asks the player whether content may come

    void ExplainMissing() const;  // why something can't be played yet

    void DownloadCreateIcon();      // shows that content comes
    void DownloadStart();           // all that is missing, if the player allows it
    void DownloadStartOneModule();  // the first bundle that is missing

private:
    Routine LoadAssetFromWeb();
    Routine Load(int id);
    void Plan();
    void End();

    int failures_ = 0;  // in a row
    bool has_asked_ = false;
};
