// The shape of the screen, and what a point on it is called: pixels have their origin at the lower left
// corner; the canvas is 2048 units wide in both orientations, with its origin in the middle. y grows upwards
// in both.
#pragma once

#include "engine/base/types.h"

namespace Screen {

inline constexpr float kWidth = 2048;  // of the canvas, in units

Vec2 Pixels();   // size of the window
float Height();  // of the canvas, in units
Rect Canvas();
Rect Safe();  // the part without notches and rounded corners, in units
bool IsPortrait();
bool IsPhone();  // long and small; else a tablet or a desk's screen
float PixelsPerUnit();

Vec2 ToCanvas(Vec2 pixels);
Vec2 ToPixels(Vec2 canvas);

// Set by the window, by tests, and by tools that imitate another device.
void SetPixels(int width, int height);
void SetSafeInsets(float left, float bottom, float right, float top);  // in pixels
void SetDpi(float dpi);
enum class Class { BySize, Tablet, Phone };
void SetClass(Class screen_class);

}  // namespace Screen
