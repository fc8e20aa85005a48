#include "game/match3/view/board_words.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/template/forms.h"
#include "game/match3/view/m3_level_manager.h"

namespace {

constexpr float kStays = 1.4f;  // seconds
constexpr int kPraises = 3;

}  // namespace

void BoardWords::Set(std::string_view word, bool on) const {
    FormObject(board, Text::Cat("CENTER/FlyingLabel/", word)).SetActive(on);
}

// `word` lasts: it is a literal.
Routine BoardWords::Call(std::string_view word) {
    Set(word, false);  // if it is still there, it begins anew
    Set(word, true);
    co_await seconds(kStays);
    Set(word, false);
}

void BoardWords::Praise() {
    constexpr std::string_view kWords[kPraises] = {"gratzWord1", "gratzWord2", "gratzWord3"};
    Run(Call(kWords[Random::Whole(0, kPraises)]));
}

void BoardWords::Complete(bool on) { Set("CompleteLabel", on); }
