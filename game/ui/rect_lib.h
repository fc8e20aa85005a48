// Helpers for windows that address many widgets, some of which a layout may lack: a setter on a missing
// object, or on one without the part it speaks of, does nothing; a getter gives a harmless answer. This page:
// objects and layout; rect_content.h: texts, pictures, clicks.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/object.h"

namespace RectLib {

Object GetSubObj(Object go, std::string_view wname);  // "Normal/L": direct children, inactive ones too

// ---- Hierarchy and visibility
Object GetParent(Object go);
void SetParent(Object go, Object goParent);           // stays where it is on the screen
bool IfHasParent(Object go, std::string_view wname);  // itself or anybody around it is called so
std::string GetFullPath(Object go);
void SetVisible(Object go, bool visible);  // its own flag
bool GetVisible(Object go);                // with everything around it
bool IsVisible(Object go);
bool IsActive(Object go);  // as GetVisible, but a root counts as active
void SetSiblingIndex(Object go, int index);
int GetSiblingIndex(Object go);

// ---- Placement. Local: from the parent's pivot. Anchored: from the point of the parent that it hangs on.
void SetLocalP(Object go, Vec2 p);  // also takes it to z = 0
void SetLocalX(Object go, float x);
void SetLocalY(Object go, float y);
Vec2 GetLocalP(Object go);
float GetLocalX(Object go);
float GetLocalY(Object go);
void SetAnchoredX(Object go, float value);
void SetAnchoredY(Object go, float value);
float GetAnchoredX(Object go);
float GetAnchoredY(Object go);
Vec2 GetGlobalP(Object go);                                // the sum of all local places, whatever the scales
Vec2 GetGlobalP(Object MasterCanvasTransform, Object go);  // as it is seen from there
float GetGlobalX(Object MasterCanvasTransform, Object go);
float GetGlobalY(Object MasterCanvasTransform, Object go);
Vec2 GetDistanceRelativeToRoot(Object goRoot, Object go);

// ---- Size, pivot, scale, rotation
void SetWidth(Object go, float value);
void SetHeight(Object go, float value);
float GetWidth(Object go);
float GetHeight(Object go);
void SetPivot(Object go, Vec2 pivot_p);
float GetPivotX(Object go);
float GetPivotY(Object go);
void SetLocalScaleXY(Object go, float kx, float ky);  // and 1 for z
void SetLocalScaleXYZ(Object go, float kx, float ky, float kz);
float GetLocalScaleX(Object go);  // 1 when it is missing
float GetLocalScaleY(Object go);
float GetScaleX(Object go);  // 0 when it is missing
float GetScaleY(Object go);
Vec2 GetGlobalScale(Object go);                // times those of everything around it
void SetRotation(Object go, float rot_angle);  // as it is seen on the screen
void SetRotationZ(Object go, float angle);
float GetRotationZ(Object go);

// ---- Alpha, touch, order
void SetAlpha(Object go, float alpha);  // of what was made to fade
float GetAlpha(Object go);
void CanvasGrpSetBlocksRaycast(Object go, bool value);
float GetRaycastAddL(Object go);  // by how much a picture's touch area is smaller
float GetRaycastAddR(Object go);
float GetRaycastAddT(Object go);  // at its lower edge
float GetRaycastAddB(Object go);  // at its upper edge
void SetSortingOrder(Object go, int order);
void CanvasSetSortOrder(Object go, int order);
void SetCanvasSorting(Object go, int order);
void CanvasRemove(Object go);
int GetCanvasSorting(Object go);

}  // namespace RectLib
