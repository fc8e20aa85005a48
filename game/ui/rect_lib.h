// Helpers for windows. This header: the object tree and positions; rect_content.h: texts, pictures, clips and
// clicks; rect_widgets.h: the game's own widgets. If the object or the needed component is missing, a setter
// does nothing and a getter returns a default.
#pragma once

#include <string_view>

#include "engine/scene/object.h"

namespace RectLib {

void SetParent(Object go, Object goParent);           // does nothing if the parent is empty
bool IfHasParent(Object go, std::string_view wname);  // the object or any ancestor has this name
bool IsActive(Object go);                             // a root object counts as active

void SetAnchoredX(Object go, float value);  // relative to the point of the parent that it is anchored to
void SetAnchoredY(Object go, float value);
Vec2 GetGlobalP(Object go);                                // sum of all local positions, ignoring scales
Vec2 GetGlobalP(Object MasterCanvasTransform, Object go);  // in the coordinates of the first object
Vec2 GetGlobalScale(Object go);                            // product of all scales up to the root
void SetRotation(Object go, float rot_angle);              // as seen on the screen

void SetAlpha(Object go, float alpha);  // only for objects made to fade, like the next one
void CanvasGrpSetBlocksRaycast(Object go, bool value);

}  // namespace RectLib
