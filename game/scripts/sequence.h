// The small language of sequences: what the game does by itself in the first evening. The README beside them
// (content/xml_short/texts/Sequences) tells authors how they are written.
#pragma once

#include <string>
#include <string_view>
#include <vector>

// An operation of the steps (pointer_steps.cpp and its neighbours), or "WndCollection.BtnMake" of anybody.
struct SequenceCall {
    struct Argument {
        std::string value;
        bool quoted = false;  // a path or a name; else a number, a yes or no, or a term of the translation
    };
    std::string operation;
    std::vector<Argument> arguments;
    std::string text;  // "TaskIsActive(201001015)", as CallOperation takes it
};

// Holds when one of its questions does.
struct SequenceCondition {
    struct Question {
        SequenceCall call;
        bool negated = false;
        std::string comparison;  // empty: it answers yes or no
        double value = 0;
    };
    std::vector<Question> any;
};

struct SequenceStep {
    enum class Kind { Do, Point, Wait, Pause, If, Jump, Stop } kind = Kind::Do;
    int line = 0;  // in its file
    SequenceCall call;
    SequenceCondition condition;
    double seconds = 0;   // of a pause; the longest wait for an answer
    bool goes_on = true;  // after that; else the sequence is broken off
    size_t target = 0;    // where a jump leads, and an "if" that doesn't hold
};

struct Sequence {
    std::string name;
    int line = 0;
    int trigger = 0;  // is set when it has ended, and then it never comes back; 0: it comes again
    bool early = false;
    std::vector<SequenceCondition> when, until;
    std::vector<SequenceStep> steps;
};

struct SequenceFault {
    int line;
    std::string text;
};

// What can't be read is left out, with the whole sequence around it.
std::vector<Sequence> ReadSequences(std::string_view text, std::vector<SequenceFault>& faults);

// The text of one file after the other, in order of precedence, as long as there are any.
std::vector<std::string> SequenceFiles();
