#include "game/ui/rect_lib.h"

#include "engine/draw/image.h"

namespace RectLib {

Object GetSubObj(Object go, std::string_view wname) { return wname.empty() ? Object() : go.Child(wname); }

Object GetParent(Object go) { return go.Parent(); }
void SetParent(Object go, Object goParent) {
    if (goParent) go.SetParent(goParent);
}
bool IfHasParent(Object go, std::string_view wname) {
    for (; go; go = go.Parent()) {
        if (go.Name() == wname) return true;
    }
    return false;
}
std::string GetFullPath(Object go) { return go.Path(); }

void SetVisible(Object go, bool visible) { go.SetActive(visible); }
bool GetVisible(Object go) { return go.IsActive(); }
bool IsVisible(Object go) { return go.IsActive(); }
bool IsActive(Object go) { return go && (!go.Parent() || go.IsActive()); }
void SetSiblingIndex(Object go, int index) { go.SetIndex(index); }
int GetSiblingIndex(Object go) { return go.Index(); }

void SetLocalP(Object go, Vec2 p) {
    go.SetPosition(p);
    go.SetZ(0);
}
void SetLocalX(Object go, float x) { go.SetPosition({x, go.Position().y}); }
void SetLocalY(Object go, float y) { go.SetPosition({go.Position().x, y}); }
Vec2 GetLocalP(Object go) { return go.Position(); }
float GetLocalX(Object go) { return go.Position().x; }
float GetLocalY(Object go) { return go.Position().y; }
void SetAnchoredX(Object go, float value) { go.SetOffset({value, go.Offset().y}); }
void SetAnchoredY(Object go, float value) { go.SetOffset({go.Offset().x, value}); }
float GetAnchoredX(Object go) { return go.Offset().x; }
float GetAnchoredY(Object go) { return go.Offset().y; }

Vec2 GetGlobalP(Object go) {
    Vec2 sum;
    for (; go; go = go.Parent()) sum += go.Position();
    return sum;
}
Vec2 GetGlobalP(Object MasterCanvasTransform, Object go) {
    return MasterCanvasTransform && go ? MasterCanvasTransform.FromCanvas(go.ToCanvas({})) : Vec2();
}
float GetGlobalX(Object MasterCanvasTransform, Object go) { return GetGlobalP(MasterCanvasTransform, go).x; }
float GetGlobalY(Object MasterCanvasTransform, Object go) { return GetGlobalP(MasterCanvasTransform, go).y; }
Vec2 GetDistanceRelativeToRoot(Object goRoot, Object go) { return GetGlobalP(goRoot, go); }

void SetWidth(Object go, float value) { go.SetWidth(value); }
void SetHeight(Object go, float value) { go.SetHeight(value); }
float GetWidth(Object go) { return go.Size().x; }
float GetHeight(Object go) { return go.Size().y; }
void SetPivot(Object go, Vec2 pivot_p) { go.SetPivot(pivot_p); }
float GetPivotX(Object go) { return go.Pivot().x; }
float GetPivotY(Object go) { return go.Pivot().y; }
void SetLocalScaleXY(Object go, float kx, float ky) { SetLocalScaleXYZ(go, kx, ky, 1); }
void SetLocalScaleXYZ(Object go, float kx, float ky, float kz) {
    go.SetScale({kx, ky});
    go.SetScaleZ(kz);
}
float GetLocalScaleX(Object go) { return go.Scale().x; }
float GetLocalScaleY(Object go) { return go.Scale().y; }
float GetScaleX(Object go) { return go ? go.Scale().x : 0; }
float GetScaleY(Object go) { return go ? go.Scale().y : 0; }
Vec2 GetGlobalScale(Object go) {
    Vec2 scale{1, 1};
    for (; go; go = go.Parent()) scale = scale * go.Scale();
    return scale;
}
void SetRotation(Object go, float rot_angle) {
    for (Object around = go.Parent(); around; around = around.Parent()) rot_angle -= around.Turn();
    go.SetTurn(rot_angle);
}
void SetRotationZ(Object go, float angle) { go.SetTurn(angle); }
float GetRotationZ(Object go) { return go.Turn(); }

void SetAlpha(Object go, float alpha) {
    if (go.HasAlpha()) go.SetAlpha(alpha);
}
float GetAlpha(Object go) { return go.Alpha(); }
void CanvasGrpSetBlocksRaycast(Object go, bool value) {
    if (go.HasAlpha()) go.SetTouchable(value);
}

namespace {
Rect Padding(Object go) {
    const Ref<Image> image = go.Get<Image>();
    return image ? image->padding : Rect();
}
}  // namespace
float GetRaycastAddL(Object go) { return Padding(go).left; }
float GetRaycastAddR(Object go) { return Padding(go).right; }
float GetRaycastAddT(Object go) { return Padding(go).bottom; }
float GetRaycastAddB(Object go) { return Padding(go).top; }

void SetSortingOrder(Object go, int order) { go.SetOrder(order); }
void CanvasSetSortOrder(Object go, int order) { go.SetOrder(order); }
void SetCanvasSorting(Object go, int order) { go.SetOrder(order); }
void CanvasRemove(Object go) { go.SetOrder(0); }
int GetCanvasSorting(Object go) { return go.Order(); }

}  // namespace RectLib
