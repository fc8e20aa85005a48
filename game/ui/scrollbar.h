// The bar beside a list. The list tells it how much there is, how much of that can be seen and from where, in
// whatever unit it likes; a finger on the bar tells the list where to go.
#pragma once

#include <functional>

#include "engine/scene/component.h"

// The thumb: two caps of 45 units, and between them a piece that stretches.
class ImgScrollBarConstructor : public Component {
public:
    Object goU, goC, goD;  // upper cap, centre, lower cap

    void SetH(float h);  // never less than its caps
    float GetH() const { return height_; }

private:
    float height_ = 90;
};

// Stands on the track. What it tells a list to show is not clamped.
class ImgScrollBar : public Component {
public:
    using BarSetScrollFunc = std::function<void(float offset)>;

    Object goBar;  // the thumb
    BarSetScrollFunc F;

    void SetContentH(float total_h, float visible_h);
    void SetContentOff(float offset);  // shows with the next UpdateWidgets
    void SetCallBack(BarSetScrollFunc _F) { F = std::move(_F); }
    void UpdateWidgets();

    void BtnPointerDown();                              // the finger's place becomes the thumb's upper end
    bool IsScrolling() const { return is_scrolling_; }  // from the press until the finger lifts
    void Update() override;

private:
    float Way() const;  // how far the thumb can move

    float content_ = 0, visible_ = 0, offset_ = 0;
    bool is_scrolling_ = false;
};
