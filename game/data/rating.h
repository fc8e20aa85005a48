// The players of the server rating, best first, and the list of content bundles that can be downloaded.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace GameCoreData {

struct t_resratingitem {
    int ID = 0;
    std::string name;
    int experience = 0;                 // orders the table
    int collections = 0, locations = 0, reputation = 0;
    bool me = false;                    // the player; not stored
};

// The table that the game wrote last, else the one that ships with it.
inline std::optional<std::vector<t_resratingitem>> lstRatingData;
void LoadXmlRatingData();
std::vector<t_resratingitem>& RatingGetList();
void RatingSort();
void RatingGetListSet(std::vector<t_resratingitem> list);   // and keeps it in a file

// Bundles for a device of this strength by name: the MD5 digest of the file, and its size in bytes.
std::map<std::string, std::pair<std::string, int>> ReadBundleListXml();

}  // namespace GameCoreData
