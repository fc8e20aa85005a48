// Somebody who has never seen the game: reads what buttons say, goes where arrows point, taps who waits, and
// searches what is asked for. All he does is tap what the screen shows. Only a quest whose game can't be played
// yet he passes by a shortcut, and one that never ends.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/random.h"
#include "tests/driver/driver.h"

class MapZoom;

class Newcomer {
public:
    Newcomer(Driver& game, uint64_t seed) : game_(game), chance_(seed) {}

    // One tap, or a moment of waiting. Tells what it was: "BUTTON_TAKE", "a find".
    std::string Act();

    // What takes a tap just now, front-most alone, with the terms that can be read on it.
    struct Touchable {
        Object object;
        Vec2 place;
        std::vector<std::string> terms;
    };
    static std::vector<Touchable> LookAround();

private:
    std::string FollowPointer();
    std::string AnswerWindow();
    std::string Search();
    std::string UseMap();
    std::string ChooseQuest(MapZoom& map);
    int AnyOpenPlace();
    static Object Hud(std::string_view part);
    static Object HudBar();
    bool ScrollQuests();
    void TapHud(std::string_view button);
    std::string PassByShortcut(MapZoom& map, int quest);
    bool TapMap(Object object);  // after the map has come to rest there

    Driver& game_;
    RandomSource chance_;
    std::map<int, int> asked_;  // by quest: how often he opened it
    std::set<int> to_come_;     // quests whose game can't be played yet: the game said so
    int acts_on_quest_ = 0;     // since he looked into one
    int idle_ = 0;
    int tries_ = 0;  // in the same window
    std::string window_;
};
