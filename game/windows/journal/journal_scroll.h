// The journal's scroll on one kind of screen: it fits the page's room to the screen, unrolls it, and lets
// fingers move the page up and down or turn it.
#pragma once

#include "engine/scene/component.h"
#include "game/ui/row_scroll.h"
#include "game/ui/swipe.h"

class JournalPage;
class WndJournal;

class ScrollJournal : public Component, public SwipedLeftRight {
public:
    static constexpr float kRow = 20;       // units that a row of the scroll stands for
    static constexpr float kTaller = 1.4f;  // an upright page, compared with a wide one

    void Awake() override;
    void Step(RowScroll& scroll, float unrolled, const WndJournal& journal);  // `unrolled`: 0 to 1
    void Measure(RowScroll& scroll) const;

    void OnSwipeLeft(float way) override { Swipe(-way); }
    void OnSwipeRight(float way) override { Swipe(way); }

private:
    bool IsUpright() const { return object.Name() == "V"; }
    Object Part(std::string_view path) const { return object.Child(path); }
    Object Page() const;
    float ViewH() const;
    float PageH() const;
    void Swipe(float way);

    float swiped_ = 0;      // pixels to the right
    double swiped_at_ = 0;  // real seconds
};

// Their templates tell which is which.
class ScrollJournalH : public ScrollJournal {};
class ScrollJournalV : public ScrollJournal {};
