// The frame around a board: goals, moves, the next find; and its dimming while a booster takes aim.
#pragma once

#include <string_view>
#include <vector>

#include "engine/draw/image.h"
#include "engine/template/forms.h"
#include "game/match3/play/m3_feature.h"

class M3Hud : public M3Feature {
public:
    explicit M3Hud(M3Manager& m3);

    void Start();                                       // the board stands
    void Step();                                        // every frame
    void Lay();                                         // the screen has another shape
    void ShowMoves() const { moves_.SetActive(true); }  // the first level hides them

    void Darken(std::string_view explanation);  // a term; empty: none
    void Brighten();

private:
    void ShowGoals();
    void LayPanels(bool upright) const;
    std::vector<Object> DarkParts() const;

    struct Dimmed {
        Ref<Image> image;
        Color color;  // before
    };
    std::vector<Dimmed> dimmed_;
    bool asks_for_points_ = false;
    const FormObject top_, bottom_, moves_, next_find_, next_find_bar_, explanation_;
};

// The word "free" on a booster: as large as its ribbon allows.
class TextMatch3Free : public Component {
public:
    void Start() override;
};

// A number in the HUD. The object's name says which one.
class M3Counter : public Component {
public:
    void Update() override;

private:
    std::string Told(const M3LevelManager& board) const;

    std::string shown_;
};
