// Reads what designers write: levels, drop sequences, and how often a level is hard. Everything is checked
// before anybody plays it; what is wrong is told with its line, as "12: SIZE wants columns and rows".
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/match3/rules/grid.h"

namespace Match3 {

constexpr int kColours = 6, kLongest = 16, kMostFields = 3;

enum class Target : uint8_t { Score, Collect, Guests, Copper };

// Things to collect. 1 to 6 are the plain pieces.
namespace Thing {
constexpr int Owl = -1, Kettle = -2, Copper = -3, Chain = -4, Gift = -5;
constexpr int Pot = -11;  // of the first colour, and down to -16
constexpr int Kit = -20;
constexpr int TwicePot = -21;  // the same for pots that grow twice, down to -26
constexpr int Crate = -30, Pinata = -31;

constexpr bool IsPot(int thing) {
    return (thing <= Pot && thing > Pot - kColours) || (thing <= TwicePot && thing > TwicePot - kColours);
}
}  // namespace Thing

struct Level {
    bool blast = false;  // groups are tapped instead of swapping pieces
    Target target = Target::Collect;
    int cols = 9, rows = 9;
    bool timed = false;
    int limit = 30;            // moves or seconds
    std::vector<int> colours;  // in play
    std::vector<int> kit;      // colours that each colour kit wants
    std::array<int, 3> stars{}, count{}, things{};
    int resource = 0, resource_group = 0;  // 1 to 6: the piece that earns something; 0: none

    // Each cell as it starts, field by field. A piece in it is only named, by `first`.
    struct Start {
        Cell cell;
        char first;
    };
    std::vector<Start> cells;
    std::vector<std::string> doubts;  // what was read, but can't be what was meant

    int Fields() const { return static_cast<int>(cells.size()) / (cols * rows); }
};

// Rows of new pieces, a letter for each column, the first to fall first.
using Drops = std::vector<std::string>;

// Nothing, and the first thing that is wrong in `fault`, when the text makes no level.
std::optional<Level> ReadLevel(std::string_view text, bool blast, std::string& fault);
std::optional<Drops> ReadDrops(std::string_view text, int cols, std::string& fault);

// Per cent of tries with a hard drop sequence, by level.
constexpr int kUsualFailRate = 50;
std::map<int, int> ReadFailRates(std::string_view text);

}  // namespace Match3
