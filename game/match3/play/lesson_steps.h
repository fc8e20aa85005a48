// The lessons of boards, as a script: what the pointer says at which cell, and what it asks for.
#pragma once

#include <span>
#include <string_view>
#include <vector>

// "42" is column 4, row 2, counted from 0: boards with lessons have fewer than ten of each.
using CellName = std::string_view;

struct LessonStep {
    enum Ask {
        Swap,   // the pieces of `at` and `to`
        Fire,   // a special piece, by two taps
        Burst,  // a group, in the lairs
        Look,   // at `widget` of the HUD, and go on
        Read,   // the words alone
        Arm,    // press the button of a booster
        Aim     // and use it on `at`
    };
    Ask ask;
    CellName at = {}, to = {};
    std::string_view words = {};
    float angle = 90, distance = 250;  // of the words, seen from the cell
    std::string_view open = {};        // cells that stay in sight, "42 43"
    int step = 0;                      // for analytics, when it is done
    std::string_view name = {};
    std::string_view widget = {};
    float arrow = 0.5f;       // between the words and the cell
    bool earns_find = false;  // what goes is enough for the next find
};

struct Lesson {
    int level;
    bool blast;
    int step;  // for analytics, at the beginning; 0: none
    std::string_view name;
    std::vector<LessonStep> steps;
};

const Lesson* LessonOf(int level, bool blast);  // null: nothing is taught there
