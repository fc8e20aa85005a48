#include "tests/driver/board_player.h"

#include "game/map/quests/tutorial.h"
#include "game/match3/play/m3_manager.h"
#include "game/match3/rules/players.h"
#include "game/match3/view/m3_level_manager.h"

namespace {

bool Allows(const M3Manager& m3, const Match3::Move& move) {
    if (move.from != move.to) return m3.MaySwap(move.from, move.to);
    return m3.IsBlast() ? m3.MayTap(move.from) : m3.MayFire(move.from);
}

// Reads what the pointer says, or presses where it points; false if it asks for something on the board.
bool AnswerLesson(Driver& game) {
    const Object button = Object::Find("WndTutorial/frame/widgets/button_ok");
    const Object hole = Object::Find("WndTutorial/back/widgets/default/hole/btn_big");
    if (!GameCoreData::PointerIsOpen() || (!button && !hole)) return false;
    game.Tap(Driver::PlaceOf(button ? button : hole));
    return true;
}

}  // namespace

Vec2 PlaceOfCell(int cell) { return Driver::PlaceOf(GameCoreData::GetM3Manager()->Board().SquareOf(cell)); }

std::string PlayBoard(Driver& game) {
    const Ref<M3Manager> m3 = GameCoreData::GetM3Manager();
    if (AnswerLesson(game)) return "reads the lesson";
    if (!m3->IsPlaying() || !m3->Board().IsQuiet()) {
        game.Play(0.3);
        return "waits for the board";
    }
    const Match3::Board& rules = *m3->Board().Rules();
    for (int cell = 0; m3->boosters.IsArmed() && cell < rules.Cells().Size(); cell++) {
        if (!m3->lessons.AllowsTap(cell) || !rules.Cells()[cell].piece) continue;
        game.Tap(PlaceOfCell(cell));
        return "uses a booster";
    }
    static Match3::Dice mind;
    std::optional<Match3::Move> move = Match3::Choose(rules, Match3::Player::Clever, mind);
    for (const Match3::Move& other : Match3::Moves(rules)) {
        if (!move || Allows(*m3, *move)) break;
        move = other;
    }
    if (!move || !Allows(*m3, *move)) {
        game.Play(0.3);
        return "thinks";
    }
    const Vec2 from = PlaceOfCell(move->from), to = PlaceOfCell(move->to);
    if (move->from != move->to) {
        game.Drag(from, to, 0.1);
        return "swaps two pieces";
    }
    game.Tap(from);
    if (m3->IsBlast()) return "bursts a group";
    game.Play(0.05);
    game.Tap(from);
    return "sets something off";
}
