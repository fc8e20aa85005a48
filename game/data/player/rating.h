// The players of the server rating, best first.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace GameCoreData {

struct t_resratingitem {
    int ID = 0;
    std::string name;
    int experience = 0;                                  // orders the table
    int collections = 0, locations = 0, reputation = 0;  // reputation -1: not known
    bool me = false;                                     // this entry is the player; not stored
};

// The saved table, else the shipped one.
inline std::optional<std::vector<t_resratingitem>> lstRatingData;
void LoadXmlRatingData();
std::vector<t_resratingitem>& RatingGetList();
void RatingSort();
void RatingGetListSet(std::vector<t_resratingitem> list);  // also saves the list

}  // namespace GameCoreData
