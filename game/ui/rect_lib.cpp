#include "game/ui/rect_lib.h"

namespace RectLib {

void SetParent(Object go, Object goParent) {
    if (goParent) go.SetParent(goParent);
}
bool IfHasParent(Object go, std::string_view wname) {
    for (; go; go = go.Parent()) {
        if (go.Name() == wname) return true;
    }
    return false;
}
bool IsActive(Object go) { return go && (!go.Parent() || go.IsActive()); }

void SetAnchoredX(Object go, float value) { go.SetOffset({value, go.Offset().y}); }
void SetAnchoredY(Object go, float value) { go.SetOffset({go.Offset().x, value}); }
Vec2 GetGlobalP(Object go) {
    Vec2 sum;
    for (; go; go = go.Parent()) sum += go.Position();
    return sum;
}
Vec2 GetGlobalP(Object MasterCanvasTransform, Object go) {
    return MasterCanvasTransform && go ? MasterCanvasTransform.FromCanvas(go.ToCanvas({})) : Vec2();
}
Vec2 GetGlobalScale(Object go) {
    Vec2 scale{1, 1};
    for (; go; go = go.Parent()) scale = scale * go.Scale();
    return scale;
}
void SetRotation(Object go, float rot_angle) {
    for (Object around = go.Parent(); around; around = around.Parent()) rot_angle -= around.Angle();
    go.SetAngle(rot_angle);
}

void SetAlpha(Object go, float alpha) {
    if (go.HasAlpha()) go.SetAlpha(alpha);
}
void CanvasGrpSetBlocksRaycast(Object go, bool value) {
    if (go.HasAlpha()) go.SetTouchable(value);
}

}  // namespace RectLib
