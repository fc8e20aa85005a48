// The tree of talents in the journal. Five that are awake can be active at once.
#pragma once

#include "engine/draw/picture.h"
#include "engine/scene/component.h"

Picture PictureOfTalent(int perk_id);

class WndJournalTree : public Component {
public:
    void Awake() override { UpdateWidgets(); }
    void UpdateWidgets();
    void BtnPerkAdd(int perk_id);  // a tap on a talent: tells about it
};
