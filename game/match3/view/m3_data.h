// What a board is made of: templates and pictures of one of the two games. It lies in "M3Data" and
// "BlastData".
#pragma once

#include <string>
#include <vector>

#include "engine/draw/picture.h"
#include "engine/scene/component.h"
#include "game/match3/rules/grid.h"

class M3BlastData : public Component {
public:
    std::string itemPrefab, blockPrefab, undesroyableBlockPrefab, thrivingBlockPrefab, blastBlockPrefab,
        magicHatPrefab, stripesEffect;
    // By the hits that they take; then what flies when one was taken.
    std::vector<std::string> wireBlockPrefab, solidBlockPrefab, plantBlockPrefab, colorkitBlockPrefab;
    Picture squareSprite1, doubleBlock;
    std::vector<Picture> ingrediendSprites, ingrediendSpecialSprites;

    std::string TemplateOf(const Match3::Cell& cell) const;  // of what covers it; empty if nothing does
    Picture PieceOf(int colour) const;
    Picture IconOf(int thing) const;  // a goal, as level files call it
};
