// What windows do with objects beyond what an Object does by itself. Here: the tree and places;
// rect_content.h: texts, pictures, clips, clicks; rect_widgets.h: the game's own widgets. On a missing object,
// or on one without the part that a function speaks of, a setter does nothing and a getter gives a harmless
// answer.
#pragma once

#include <string_view>

#include "engine/scene/object.h"

namespace RectLib {

void SetParent(Object go, Object goParent);           // without one it stays where it is
bool IfHasParent(Object go, std::string_view wname);  // itself or anybody around it is called so
bool IsActive(Object go);                             // a root counts as active

void SetAnchoredX(Object go, float value);  // from the point of the parent that it hangs on
void SetAnchoredY(Object go, float value);
Vec2 GetGlobalP(Object go);                                // the sum of all local places, whatever the scales
Vec2 GetGlobalP(Object MasterCanvasTransform, Object go);  // as it is seen from there
Vec2 GetGlobalScale(Object go);                            // times those of everything around it
void SetRotation(Object go, float rot_angle);              // as it is seen on the screen

void SetAlpha(Object go, float alpha);  // of what was made to fade; so is the next one
void CanvasGrpSetBlocksRaycast(Object go, bool value);

}  // namespace RectLib
