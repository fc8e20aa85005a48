// An icon in the column of quests.
#pragma once

#include "engine/scene/component.h"

class HUDTaskIcon : public Component {
public:
    void SetTaskID(int id);
    void Update() override;

private:
    void ShowPicture() const;

    int task_id_ = 0;
    bool is_done_ = false;
};
