// The countdown over a character who was helped and rests now.
#pragma once

#include "engine/scene/component.h"

class MapWaitIndicator : public Component {
public:
    int char_id = 0;

    void Update() override;
    void BtnTimeOver();  // for developers
    void BtnReset();     // and he forgets how often he was helped today

private:
    int64_t shown_ = -1;  // seconds
};
