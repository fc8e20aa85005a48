// Progress from elsewhere: of this player on another device, or of somebody else who plays on this one. It is
// checked whole before anything changes. What a player has paid for is kept, whichever of his progresses goes on.
#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/items/item_lists.h"

class OtherSave {
public:
    explicit OtherSave(std::string_view file);

    bool IsWhole() const;
    bool IsOfANewerGame() const;  // this game would lose what it doesn't know
    bool IsAhead() const;         // the player has more experience there than here
    std::string Payload() const;  // the social hub's text

    // It becomes the progress; the map has to be loaded again. The file that it replaces is kept beside it.
    // False: it can't be stored, and nothing has changed.
    enum class Whose { Mine, Anothers };
    bool TakeOver(std::string_view payload, Whose whose = Whose::Mine);

    // The progress here goes on. Returns what was paid for there and isn't known here, once.
    std::vector<GameCoreData::t_invitem> ClaimGoods() const;

private:
    pugi::xml_document document_;
};

namespace Progress {

// A new player begins; the map has to be loaded again. False: that can't be stored, and nothing has changed.
bool StartOver();

}  // namespace Progress
