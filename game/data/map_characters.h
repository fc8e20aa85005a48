// People and monsters on the map: the player can help a character again and again, but has to wait a little
// longer each time; the next day everybody has time again.
#pragma once

#include <map>

namespace GameCoreData {

struct t_map_char_stage {
    int last_day_helped = 0;      // day number
    double last_time_helped = 0;  // game clock
    int times_helped = 0;         // on that day
};
inline std::map<int, t_map_char_stage> lstMapCharStage;  // by character

t_map_char_stage* MapCharStageGet(int char_id);  // none: nullptr
void MapCharStageInit(int char_id);
void MapCharStageInteracted(int char_id);        // the player has helped
bool MapCharIfCanBeInteracted(int char_id);      // now
bool MapCharIfAccessible(int char_id);           // at all, so far in the game
float MapCharGetDelayByCount(int times_helped);  // seconds to wait
double MapCharGetRest(int char_id);              // seconds of it that are left
void MapCharWake(int char_id);                   // it is over

struct t_monster_success_interaction {
    int day = 0, count = 0;
};
inline std::map<int, t_monster_success_interaction> MonsterSuccessInteraction;  // by kind
int MonsterSuccessInteractionGet(int kind);  // counts one more and says how many they are today

}  // namespace GameCoreData
