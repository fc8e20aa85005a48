// Films and people on the map. A film fills the screen and goes back to the map; somebody may also stand
// there and wait until he is tapped.
#pragma once

#include <string_view>

#include "game/map/feature.h"

class MapTrailer;

class MapTrailers : public MapFeature {
public:
    using MapFeature::MapFeature;

    Ref<MapTrailer> MapTrailerGet(int trailer_id);  // built from its template when it isn't there yet
    bool WaitsForClick(int trailer_id);             // it is one of those who stand on the map

    void TrailerStart(int trailer_id, bool force_play);  // not twice, unless forced; saves
    void TrailerPrePlay(int trailer_id);                 // it stands ready
    void TrailerEnd(int trailer_id);                     // told by the film itself
    void TrailerRemove(int trailer_id);                  // as if it had never played; saves
    void TrailerClearInHistory(int trailer_id);
    void TrailerStartWaitForTrailer2dFull();  // more films have arrived
    void BtnTrailerSkip();
    void MapTrailerRestart();

    // Creatures of the night: one that was beaten rests for a while.
    bool NightMonsterIsVisible(int trailer_id) const;
    void NightMonsterSuccesTie(int trailer_id);

    bool TrailerIsPlaying(bool include_preplay) const;  // a film that fills the screen
    bool TrailerIsPlaying(int trailer_id) const;
    bool TrailerIsPlayed(int trailer_id) const;

    // The camera's place for a film: the map's centre and its scale.
    void TrailerSetPos(Vec2 center, float scale, bool immediate, bool animate_scale);

    void StepLoadStart();  // what played when the game was left goes on
};
