// Helpers like those of rect_lib.h, for texts, terms, pictures, clips and clicks.
#pragma once

#include "engine/base/files.h"
#include "engine/draw/picture.h"
#include "engine/input/pointer.h"
#include "game/ui/rect_lib.h"

namespace RectLib {

// ---- Texts. Sizes are up to date even in the frame in which the text was set.
void SetText(Object go, std::string_view text);
std::string GetText(Object go);
std::string GetInputText(Object go);  // what the player typed
void SetTerm(Object go, std::string_view term);
std::string GetTerm(Object go);
void SetFontSize(Object go, float font_size);
void SetTextColor(Object go, const Color& color);
Color GetTextColor(Object go);  // opaque black if there is no text
float GetTextWidth(Object go);  // 0 if it isn't visible
float GetTextHeight(Object go);
Vec2 GetTextLastCharPos(Object go);  // middle of the last character's right edge

// ---- Pictures
void SetIcon(Object go, Picture spr);
Picture GetIcon(Object go);
void SetImageColor(Object go, const Color& color);
Picture LoadPNG(const Files::Path& png_name);

// ---- Clips
void SetAnimatorTrigger(Object go, std::string_view key);
void SetAnimatorFloat(Object go, std::string_view key, float value);
void SetAnimatorBool(Object go, std::string_view key, bool value);

// ---- Clicks. An object has one handler; a new one replaces it.
void BtnClickCallbackSet(Object go, Pointer::Listener CALLBACK);
void BtnClickCallbackClear(Object go);

}  // namespace RectLib
