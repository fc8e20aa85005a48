// Where the map stands behind the screen: a zoom and a centre that glide to their goals, and the limits that
// keep the screen full of map. Plain values: who moves them by fingers and shows them is MapCamera.
//
// Map units have their origin in the middle of the map's picture. The centre is the negated point of the map
// that lies in the middle of the screen. The raw zoom is the same in both orientations; what is displayed on
// an upright screen is larger, so that the map fills its height.
#pragma once

#include "engine/base/types.h"
#include "game/data/springs.h"

class MapView {
public:
    static constexpr Vec2 kMapSize{4094, 4096};
    static constexpr float MapScaleStd = 1;
    static constexpr float MapScaleMinExtra = 0.5f, MapScaleMaxExtra = 2;  // as far as a pinch gets
    static constexpr float MapScaleMin = 1 / 1.9f, MapScaleMax = MapScaleMaxExtra / 1.1f;  // as it may stay

    GameCoreData::t_spring MapScale;  // the raw zoom
    GameCoreData::t_stiffvectorspring MapCenterP;
    bool clamp_disabled = false;  // a trailer may look beyond the map's edge

    MapView();
    void SetScreen(Vec2 pixels);  // at the start and after a turn: the centre stays
    void Step(float frame_time);

    float GetMapScale() const { return GetMapScaleLo(IsPortrait(), MapScale.Get()); }  // as displayed
    float GetMapScaleLo(bool isPortrait, float scale_k) const;
    void MapSpringHard();  // follows a finger at once
    void MapSpringSoft();  // glides

    // ---- What a player does. Moves and places in pixels.
    void Pan(Vec2 move, float frame_time);
    void Pinch(Vec2 p0, Vec2 moved0, Vec2 p1, Vec2 moved1);  // two fingers, and their moves in this frame
    void Release();                                          // the zoom returns to where it may stay
    void Wheel(float axis);
    void Walk(Vec2 from, Vec2 way);  // by the arrow keys

    // ---- Limits. OID: 0 landscape, 1 portrait.
    void ClampPosition();
    Vec2 ClampPositionLo(Vec2 center, float raw_scale) const;
    bool WillPositionBeClamped(int OID, Vec2 center, float displayed_scale) const;
    // As far from start_p to end_p as it gets.
    Vec2 GetBestMapNonClampedPos(int OID, Vec2 start_p, Vec2 end_p, float raw_scale) const;

private:
    bool IsPortrait() const { return screen_.x < screen_.y; }
    Vec2 HalfView(bool portrait) const;  // in units of the canvas
    Vec2 Clamped(Vec2 center, float displayed_scale) const;

    Vec2 screen_{2048, 1536};
};
