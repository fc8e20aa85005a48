// Which part of the map the screen shows: a zoom and a centre that glide to their goals, and limits that keep
// the screen filled with map. Plain values; MapCamera moves them by fingers and applies them.
//
// Map units have their origin in the middle of the map's picture. The centre is the negated point of the map
// in the middle of the screen. The raw zoom is the same in both orientations; in portrait the displayed zoom
// is larger, so that the map fills the screen's height.
#pragma once

#include "engine/base/types.h"
#include "game/data/tools/springs.h"

class MapView {
public:
    static constexpr Vec2 kMapSize{4094, 4096};
    static constexpr float MapScaleStd = 1;
    static constexpr float MapScaleMinExtra = 0.5f, MapScaleMaxExtra = 2;  // limits while the player pinches
    // Limits after the fingers are lifted.
    static constexpr float MapScaleMin = 1 / 1.9f, MapScaleMax = MapScaleMaxExtra / 1.1f;

    GameCoreData::t_spring MapScale;  // the raw zoom
    GameCoreData::t_stiffvectorspring MapCenterP;
    bool clamp_disabled = false;  // trailers may show what lies beyond the map's edge

    MapView();
    void SetScreen(Vec2 pixels);  // at the start and after a turn; keeps the centre
    void Step(float frame_time);

    float GetMapScale() const { return GetMapScaleLo(IsPortrait(), MapScale.Get()); }  // as displayed
    float GetMapScaleLo(bool isPortrait, float scale_k) const;
    void MapSpringHard();  // follows the finger without delay
    void MapSpringSoft();  // glides to its goals

    // ---- The player's input. Moves and places are in pixels.
    void Pan(Vec2 move, float frame_time);
    void Pinch(Vec2 p0, Vec2 moved0, Vec2 p1, Vec2 moved1);  // two fingers and their moves in this frame
    void Release();                                          // the zoom returns to its limits
    void Wheel(float axis);
    void Walk(Vec2 from, Vec2 way);  // by the arrow keys

    // ---- Limits. OID: 0 landscape, 1 portrait.
    void ClampPosition();
    Vec2 ClampPositionLo(Vec2 center, float raw_scale) const;
    bool WillPositionBeClamped(int OID, Vec2 center, float displayed_scale) const;
    // The point on the way from start_p to end_p that is nearest to end_p and within the limits.
    Vec2 GetBestMapNonClampedPos(int OID, Vec2 start_p, Vec2 end_p, float raw_scale) const;

private:
    bool IsPortrait() const { return screen_.x < screen_.y; }
    Vec2 HalfView(bool portrait) const;  // in canvas units
    Vec2 Clamped(Vec2 center, float displayed_scale) const;

    Vec2 screen_{2048, 1536};
};
