// Teaches a board: the pointer shows what to do, and only that can be done until it is done. Whatever happens, the
// player can pause and leave; and a lesson whose move has become impossible is over.
#pragma once

#include "game/match3/play/boosters.h"
#include "game/match3/play/lesson_steps.h"
#include "game/match3/play/m3_feature.h"

// Of m3_stepover_tutorial_shown: the player has used the chronometer that is given at the first time without moves.
inline constexpr int kChronometerKnown = 4;

class Lessons : public M3Feature {
public:
    using M3Feature::M3Feature;

    void Start();  // the first move may be made: teaches what this level is for
    bool IsOn() const { return is_on_; }
    void StepAside();  // another window opens; the step is shown again afterwards

    // ---- What may be done now
    bool Allows(LessonStep::Ask what, int from, int to) const;
    bool AllowsTap(int cell) const;
    bool AllowsBooster(M3BoosterType type) const;
    bool IsFree(M3BoosterType type) const;

    void Acted();  // a piece went

    // The moves are used up for the first time: shows what the chronometer is for, and gives one. False where
    // there is none.
    bool GiveChronometer();

private:
    static constexpr M3BoosterType kTaught[] = {M3BoosterType::None, M3BoosterType::Pistol,
                                                M3BoosterType::Barrel};  // by level

    Routine Teach();
    Routine Do(const LessonStep* step);
    Routine AboutChronometer();
    bool IsPossible(const LessonStep& step) const;
    bool IsDone(const LessonStep& step) const;
    void Show(const LessonStep& step) const;
    void ShowCells(const LessonStep& step) const;
    void ShakePair(const LessonStep& step) const;
    int CellOf(CellName name) const;
    M3BoosterType Taught() const;

    const Lesson* lesson_ = nullptr;
    const LessonStep* now_ = nullptr;  // shown; null between two steps
    bool is_on_ = false, acted_ = false;
    bool gives_chronometer_ = false;
    RunningRoutine teaches_;
};
