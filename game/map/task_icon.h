// An icon in the column of quests. Quests of the story have two sparks that circle around them.
#pragma once

#include "engine/scene/component.h"

class HUDTaskIcon : public Component {
public:
    void SetTaskID(int id);
    void Update() override;

private:
    void ShowPicture() const;

    int task_id = 0;
    bool is_done_ = false;
};
