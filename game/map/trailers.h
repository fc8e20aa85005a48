// Films and people on the map. A film fills the screen and goes back to the map; somebody may also stand
// there and wait until he is tapped. What each of them does is its own business: map_trailer.h.
#pragma once

#include "game/map/feature.h"
#include "game/map/map_trailer.h"

class MapTrailers : public MapFeature {
public:
    using MapFeature::MapFeature;

    Ref<MapTrailer> MapTrailerGet(int trailer_id);  // built from its template when it isn't there yet
    bool WaitsForClick(int trailer_id);             // it is one of those who stand on the map

    void TrailerStart(int trailer_id, bool force_play);  // not twice, unless forced; saves
    void TrailerPrePlay(int trailer_id);                 // it stands ready
    void TrailerWasSeen(int trailer_id);                 // told by the film itself: somebody waits now
    void TrailerEnd(int trailer_id, bool was_tapped);    // the same: it is over
    void TrailerRemove(int trailer_id);                  // as if it had never played; saves
    void TrailerClearInHistory(int trailer_id);
    void BtnTrailerSkip();
    void MapTrailerRestart();

    bool TrailerIsPlaying(bool include_preplay) const;  // a film that fills the screen
    bool TrailerIsPlaying(int trailer_id) const;        // or will do so as soon as the map is there
    bool TrailerIsPlayed(int trailer_id) const;

    // Somebody who isn't a neighbour
    bool HasSomethingToSay(int trailer_id) const;
    void TapOnSomebody(int trailer_id);

    // Creatures of the night: one that was beaten rests for a while.
    int NightMonsterGetLevelByTrailerID(int trailer_id) const;  // 1 to 3; 0: it isn't there now
    bool NightMonsterIsVisible(int trailer_id) const;
    void NightMonsterSuccesTie(int trailer_id);

    // The camera's place for a film: the map's centre and its scale.
    void TrailerSetPos(Vec2 center, float scale, bool immediate, bool animate_scale);

    void StartPeople();    // who lives on the map, each time that it comes to life
    void StepLoadStart();  // what played when the game was left goes on

private:
    std::vector<Ref<MapTrailer>> All() const;
    void Begin(int trailer_id);
    void GiveReward(int trailer_id);
};
