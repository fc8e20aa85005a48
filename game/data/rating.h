// The players of the server rating, best first.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace GameCoreData {

struct t_resratingitem {
    int ID = 0;
    std::string name;
    int experience = 0;  // orders the table
    int collections = 0, locations = 0, reputation = 0;
    bool me = false;  // the player; not stored
};

// The table that the game wrote last, else the one that ships with it.
inline std::optional<std::vector<t_resratingitem>> lstRatingData;
void LoadXmlRatingData();
std::vector<t_resratingitem>& RatingGetList();
void RatingSort();
void RatingGetListSet(std::vector<t_resratingitem> list);  // and keeps it in a file

}  // namespace GameCoreData
