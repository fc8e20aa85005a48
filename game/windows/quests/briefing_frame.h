// The frame of a quest's briefing, which grows with its words.
#pragma once

#include "engine/scene/object.h"

struct BriefingFrame {
    int steps = 0;                  // of the quest; they stand where the words would
    bool has_special_goal = false;  // a line of text beside the first goal

    void Lay(Object form) const;  // "H" or "V" of the window

private:
    float HeightOfSteps(bool tall) const;
    void PlaceSpecialGoal(Object offset) const;
};
