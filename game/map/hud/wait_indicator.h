// The countdown over a character who was helped and can't be helped again yet.
#pragma once

#include "engine/scene/component.h"

class MapWaitIndicator : public Component {
public:
    int char_id = 0;

    void Update() override;
    void BtnTimeOver();  // for developers
    void BtnReset();     // for developers: also forgets today's count of help

private:
    int64_t shown_ = -1;  // the seconds shown
};
