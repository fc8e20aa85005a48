#include "game/scripts/sequence_player.h"

#include <algorithm>

#include "engine/app/overlay.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "game/data/story/triggers.h"
#include "game/map/map_zoom.h"
#include "game/map/quests/tutorial.h"
#include "game/map/startup.h"
#include "game/save/progress.h"
#include "game/scripts/steps.h"

namespace {

const auto described = Describe<SequencePlayer>("SequencePlayer");

// While it exists, the game gets no presses, keys or wheel.
class NoInput : public OverlayScreen {
public:
    NoInput() { Overlay::Add(*this); }
    ~NoInput() override { Overlay::Remove(*this); }
    bool Take(const Input::Event&) override { return true; }
    void Draw(Painter&) override {}
};

bool IsYes(const Answer& answer) {
    const bool* yes = std::get_if<bool>(&answer);
    return yes && *yes;
}
double NumberOf(const Answer& answer) {
    if (const int* number = std::get_if<int>(&answer)) return *number;
    if (const double* number = std::get_if<double>(&answer)) return *number;
    return IsYes(answer) ? 1 : 0;
}

bool Compares(double a, std::string_view how, double b) {
    if (how == "<") return a < b;
    if (how == ">") return a > b;
    if (how == "<=") return a <= b;
    return how == ">=" ? a >= b : a == b;
}

}  // namespace

void SequencePlayer::Awake() {
    if (!tells_story) return;
    std::vector<SequenceFault> faults;
    for (const std::string& file : SequenceFiles()) {
        for (Sequence& sequence : ReadSequences(file, faults)) sequences_.push_back(std::move(sequence));
    }
    for (const SequenceFault& fault : faults) Log::Error("a sequence, line ", fault.line, ": ", fault.text);
}

const std::string& SequencePlayer::Playing() const {
    static const std::string kNone;
    return playing_ ? playing_->name : kNone;
}

void SequencePlayer::Update() {
    const auto holds = [this](const SequenceCondition& condition) { return Holds(condition); };
    if (playing_ && (!routine_ || std::ranges::any_of(playing_->until, holds))) {
        routine_.Stop();
        End(false);
    }
    if (playing_) return;
    const auto next = std::ranges::find_if(sequences_, [this](const auto& s) { return MayBegin(s); });
    if (next == sequences_.end()) return;
    playing_ = &*next;
    routine_ = Run(Play(static_cast<size_t>(next - sequences_.begin())));
}

bool SequencePlayer::MayBegin(const Sequence& sequence) const {
    if (sequence.trigger > 0 && GameCoreData::TriggerGet(sequence.trigger)) return false;
    const Ref<MapZoom> map = GameCoreData::GetMapZoom();
    if (!map || (!sequence.early && !map->startup.LoadStarted)) return false;
    return std::ranges::all_of(sequence.when, [this](const auto& c) { return Holds(c); });
}

Routine SequencePlayer::Play(size_t index) {
    const std::vector<SequenceStep>& steps = sequences_[index].steps;
    for (size_t next = 0; next < steps.size();) {
        const SequenceStep& step = steps[next++];
        const double until_then = Time::Game() + step.seconds;
        switch (step.kind) {
            case SequenceStep::Kind::Do: Ask(step.call); break;
            case SequenceStep::Kind::Point:
                Ask(step.call);
                co_await until([&] { return !GameCoreData::PointerIsOpen() || Time::Game() >= until_then; });
                if (GameCoreData::PointerIsOpen()) GameCoreData::GetWndTutorial()->Close();
                break;
            case SequenceStep::Kind::Wait:
                co_await until([&] { return Holds(step.condition) || Time::Game() >= until_then; });
                if (step.goes_on || Holds(step.condition)) break;
                End(false);
                co_return;
            case SequenceStep::Kind::Pause: {
                const NoInput held;
                co_await seconds(static_cast<float>(step.seconds));
                break;
            }
            case SequenceStep::Kind::If:
                if (!Holds(step.condition)) next = step.target;
                break;
            case SequenceStep::Kind::Jump: next = step.target; break;
            case SequenceStep::Kind::Stop: End(false); co_return;
        }
    }
    End(true);
}

void SequencePlayer::End(bool is_over) {
    const Sequence* ended = std::exchange(playing_, nullptr);
    if (!ended) return;
    for (const Ref<SequenceSteps>& steps : object.AllBelow<SequenceSteps>()) steps->TakeBack();
    if (is_over && ended->trigger > 0) {
        GameCoreData::TriggerSet(ended->trigger);
        Progress::Save();
    }
}

// ---- Operations

bool SequencePlayer::Holds(const SequenceCondition& condition) const {
    return std::ranges::any_of(condition.any, [this](const SequenceCondition::Question& question) {
        const Answer answer = Ask(question.call);
        const bool holds = question.comparison.empty()
                               ? IsYes(answer)
                               : Compares(NumberOf(answer), question.comparison, question.value);
        return holds != question.negated;
    });
}

Answer SequencePlayer::Ask(const SequenceCall& call) const {
    Answer answer;
    CallOperation(call.text, object, &answer);
    return answer;
}
