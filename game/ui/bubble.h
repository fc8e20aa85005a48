// Fits a speech bubble of nine parts to its text (<Bubble> in the shared widgets).
#pragma once

#include "engine/scene/object.h"

struct BubbleSize {
    Vec2 text;  // size of the text
    Vec2 half;  // distance from the centre to the edges
};

// `widest`: the longest line; `lowest`: the minimum height.
BubbleSize LayBubble(Object bubble, float widest, float lowest = 0);
