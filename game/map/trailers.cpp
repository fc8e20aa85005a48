#include "game/map/trailers.h"

class MapTrailer : public Component {};

Ref<MapTrailer> MapTrailers::MapTrailerGet(int) { return {}; }
bool MapTrailers::WaitsForClick(int) { return {}; }
void MapTrailers::TrailerStart(int, bool) {}
void MapTrailers::TrailerPrePlay(int) {}
void MapTrailers::TrailerEnd(int) {}
void MapTrailers::TrailerRemove(int) {}
void MapTrailers::TrailerClearInHistory(int) {}
void MapTrailers::TrailerStartWaitForTrailer2dFull() {}
void MapTrailers::BtnTrailerSkip() {}
void MapTrailers::MapTrailerRestart() {}
bool MapTrailers::NightMonsterIsVisible(int) const { return true; }
void MapTrailers::NightMonsterSuccesTie(int) {}
bool MapTrailers::TrailerIsPlaying(bool) const { return {}; }
bool MapTrailers::TrailerIsPlaying(int) const { return {}; }
bool MapTrailers::TrailerIsPlayed(int) const { return {}; }
void MapTrailers::TrailerSetPos(Vec2, float, bool, bool) {}
void MapTrailers::StepLoadStart() {}
