// One film of the map, or somebody who waits on it to be tapped; some come with a film and then wait. It
// stands below "TRAILER_ATTACH", is called "TRAILER002", and its template says where the camera goes.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"

class MapZoom;

class MapTrailer : public Component {
public:
    // ---- Authored. Places are the map's centre.
    float MapX = 0, MapY = 0, Scale = 1;
    bool immediate_init = false;                   // the camera is there at once
    float TimeLen = 0;                             // of the film, in seconds; 0: it is none
    float EndMapX = 0, EndMapY = 0, EndScale = 0;  // where it goes afterwards; scale 0: it stays there
    bool WaitForClick = false;
    int OnMapCharHuntID = 0;  // a neighbour, who gives something for something
    std::vector<std::string> lstHideWidgets;
    enum class MT_DayNight { Night, Morning, Day, Evening } DayMode = MT_DayNight::Day;  // evenings have both

    int trailer_id = 0;

    void PrePlay();  // stands ready
    void Play();     // from the beginning
    void Wait();     // to be tapped; his film was seen before
    void ReStart();  // its clips alone, after something covered the map
    void BtnSkip();
    void TrailerRemove();  // off the map, and nothing follows

    bool IsPlaying() const { return state_ != State::Absent; }
    bool FillsScreen(bool include_preplay) const;

    void BtnTaskStart();    // a tap on somebody who has a quest
    void BtnTaskStartLo();  // whatever the map is doing
    void BtnOnMapDlg();     // a tap on a neighbour

    void Awake() override;
    void Update() override;
    void OnDestroy() override;

private:
    enum class State { Absent, Ready, Film, Waits };

    bool IsFilm() const { return TimeLen > 0; }
    Routine RunFilm();
    Routine HurryToTheEnd();
    Routine FadeOut();
    Routine Fly(Vec2 center, float scale);
    void CoverMap(bool covered);
    void Begin();
    void TrailerEnd();
    void UpdateVisible();
    void UpdateIndicators();
    void UpdateMonster();
    Object Container() const { return object.Child("container"); }

    State state_ = State::Absent;
    RunningRoutine film_;
    double ends_at_ = 0;  // seconds of the game's clock
    bool has_begun_ = false, was_skipped_ = false, covers_map_ = false;
    float next_indicator_in_ = 0;  // seconds
    std::vector<Object> hidden_;   // for the film
};
