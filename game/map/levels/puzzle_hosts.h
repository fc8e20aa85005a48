// Who on the map plays which puzzle with the player.
#pragma once

#include <string_view>

struct PuzzleHost {
    int trailer_id, char_id;
    int task_kind;                    // quests that ask for wins know the puzzle by this number; 0: none does
    std::string_view hud, scene;      // of the level
    std::string_view title, invites;  // terms: where it is played, and what the host says about it

    int Expects() const;  // the quest that sends the player to this puzzle; 0: none
    void Play() const;

    static const PuzzleHost* OfTrailer(int trailer_id);  // none: nullptr
    static const PuzzleHost* OfCharacter(int char_id);
    static const PuzzleHost* OfTask(int task_kind);
    static const PuzzleHost* OfLevel(std::string_view hud);
};
