// The pairs that the match-pairs mini-game asks for, by day and stage.
#pragma once

#include <map>
#include <optional>
#include <vector>

namespace GameCoreData {

struct t_resmatchpairsrecord {
    int ID1 = 0, ID2 = 0;
};

struct t_resmatchpairsdata {
    std::vector<t_resmatchpairsrecord> Stage;
};
inline std::optional<std::map<int, t_resmatchpairsdata>> lstMatchPairsData;
void LoadXmlMatchPairs();
const t_resmatchpairsdata* MatchPairsGet(int id);  // none: nullptr

}  // namespace GameCoreData
