// A speech bubble fits its words: nine parts stand around them (<Bubble> in the house widgets).
#pragma once

#include "engine/scene/object.h"

struct BubbleSize {
    Vec2 text;  // of the words
    Vec2 half;  // from the middle to the edges
};

// No line is longer than `widest`. `lowest`: however little it says.
BubbleSize LayBubble(Object bubble, float widest, float lowest = 0);
