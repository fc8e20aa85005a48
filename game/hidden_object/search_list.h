// The list of what is still to be found: names that are struck out and give way to the next ones, or
// outlines.
#pragma once

#include <array>
#include <string>

#include "game/data/springs.h"
#include "game/hidden_object/ho_feature.h"

// One name. A new one comes after the old one was struck out and has faded.
class HOItemListText : public Component {
public:
    void SetText(std::string_view text, bool at_once);
    bool IsTextChanging() const { return stage_ == Stage::CrossOut || stage_ == Stage::Disappear; }
    float GetTextWidth() const;
    void SetMirrored(bool mirrored) const;

    void Update() override;

private:
    enum class Stage { Rest, CrossOut, Disappear, Appear };
    void Begin(Stage stage);

    std::string text_, goal_text_;
    Stage stage_ = Stage::Rest;
    float left_ = 0;  // seconds of the stage
    float text_width_ = 0;
};

// One outline. It is ticked off, fades, and the next one comes in its place.
class HUDSilhoutteRot : public Component {
public:
    enum class Kind { STATIC, DEG_30, DEG_360 };
    Kind type = Kind::DEG_30;  // how far it may be turned

    void MarkFound();
    void PlayAppear();

    void Awake() override;
    void Update() override;

private:
    float appears_in_ = 0, disappears_in_ = 0;
};

class HOList : public HOFeature {
public:
    explicit HOList(HOManager& ho);

    void Redraw(bool at_once);
    void TakeOutline(int slot);  // it was found
    void Step();                 // every frame: names glide to their places, letters vanish
    bool TeachOutlines() const;  // true: the first ones are explained
    void Won() const;
    void HideOneLetter() { next_letter_in_ = 0; }  // if letters vanish here
    int SlotWithGaps() const;                      // from 1: a name that has lost letters; 0: none

private:
    struct Place {
        GameCoreData::t_spring x;
        GameCoreData::t_spring line;  // what parts it from the next one
    };
    void DrawNames(bool at_once);
    void DrawOutlines();
    void Lay(bool at_once);
    std::string TextOf(int slot) const;
    void StepLetters();
    Routine ReplaceOutline(int slot, int search);

    std::array<std::array<Place, 6>, 2> places_;  // upright second
    float next_letter_in_ = 3;
    int searches_ = 0;  // so far: what was begun in an earlier one is none of ours
};
