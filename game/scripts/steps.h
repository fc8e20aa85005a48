// What sequences can see and do, beside the operations of windows and levels: components on the object of
// their player, a class for each topic. Arguments and answers are as `check --list` prints them.
#pragma once

#include <string_view>

#include "engine/scene/component.h"

class SequenceSteps : public Component {
public:
    virtual void TakeBack() {}  // what a sequence that is over must not leave behind
};

inline constexpr std::string_view kSequenceSteps[] = {"PointerSteps", "MapSteps", "StorySteps", "WindowSteps",
                                                      "SearchSteps"};
