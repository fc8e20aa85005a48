// Reads the sequences the way their player does, and says what is wrong with them: operations that nobody
// has, arguments of the wrong kind, terms and widgets that don't exist.
#pragma once

#include <map>
#include <string>

#include "engine/template/expand.h"
#include "game/scripts/sequence.h"

class SequenceChecker {
public:
    SequenceChecker();

    void See(const PlainElement& root);  // every template and scene: sequences point at what stands in them
    void Finish() const;

private:
    void Check(const Sequence& sequence);
    void Check(const SequenceCondition& condition, int line);
    void Check(const SequenceCall& call, int line);
    std::string Fits(const SequenceCall& call) const;  // empty, or what is wrong
    std::string Where(int line) const;

    int file_ = 0;
    std::map<std::string, std::string> unseen_;  // widgets, and who points at them
};
