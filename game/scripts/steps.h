// The operations that sequences can call, besides those of windows and levels. Each class has the operations
// of one topic and is a component on the sequence player's object. `check --list` prints all of them.
#pragma once

#include <string_view>

#include "engine/scene/component.h"

class SequenceSteps : public Component {
public:
    virtual void TakeBack() {}  // undoes what the ended sequence left behind, such as locks
};

inline constexpr std::string_view kSequenceSteps[] = {"PointerSteps", "MapSteps", "StorySteps", "WindowSteps",
                                                      "SearchSteps"};
