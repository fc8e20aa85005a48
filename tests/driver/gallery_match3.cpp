// Plays a board alone, without the level around it.
#include "engine/base/screen.h"
#include "engine/input/input.h"
#include "engine/scene/component.h"
#include "engine/template/templates.h"
#include "game/match3/play/m3_manager.h"
#include "game/match3/rules/moves.h"
#include "game/match3/view/m3_level_manager.h"
#include "game/ui/screen_layout.h"

namespace {

struct GalleryMatch3 : Component {
    int level = 1;
    int place = 0;       // of a lair: 250 to 252; 0: match-3
    bool plays = false;  // by itself

    // The screens around it are opened when everything starts.
    void Update() override {
        const float high = 2 * ScreenLayout::GetWOD(1).HudY / Screen::kWidth;
        behind_.SetScale(Screen::IsPortrait() ? high : 1);
        if (std::exchange(begun_, true)) return Move();
        const Object zone = Object::Find("M3_attach_zone");
        Templates::BuildScene(place ? "M2" : "M1");
        const Object canvas = Object::Find("TestCanvas"), behind = canvas.Child("M3");
        behind.SetParent(zone, Keep::Local);
        behind.SetIndex(0);
        if (place) {
            for (const Object lair : behind.Child("background").Children())
                lair.SetActive(lair.Name() == std::to_string(place));
        }
        behind_ = behind.Child("background");
        canvas.Destroy();
        if (const Ref<M3Manager> around = GameCoreData::GetM3Manager()) around->Destroy();
        const Ref<M3LevelManager> board = Object::Find("M3_HUD").Get<M3LevelManager>();
        if (board && board->LoadLevel(level, place > 0)) board->Play();
    }

    void Open(int other) {
        const Ref<M3LevelManager> board = Object::Find("M3_HUD").Get<M3LevelManager>();
        if (board && board->LoadLevel(other, place > 0)) board->Play();
    }
    void Play(bool on) { plays = on; }
    void More(int moves) { Object::Find("M3_HUD").Get<M3LevelManager>()->AddLimit(moves); }
    // "call GalleryMatch3.Turn(40,3)": the piece in this cell becomes a keg.
    void Turn(int cell, int kind) {
        if (const Ref<M3LevelManager> board = Object::Find("M3_HUD").Get<M3LevelManager>())
            board->TurnInto(cell, static_cast<Match3::Kind>(kind));
    }

private:
    void Move() const {
        const Ref<M3LevelManager> board = Object::Find("M3_HUD").Get<M3LevelManager>();
        if (!plays || !board || board->DragBlocked()) return;
        const auto hint = Match3::Hint(*board->Rules());
        const auto moves = Match3::Moves(*board->Rules());
        if (moves.empty()) return;
        const Match3::Move move = hint ? *hint : moves.front();
        const auto post = [&](Input::Event::Kind kind, int cell) {
            const Object square = board->SquareOf(cell);
            Input::Post({kind, 0, Screen::ToPixels(square.ToCanvas(Vec2()))});
        };
        post(Input::Event::Kind::FingerDown, move.from);
        post(Input::Event::Kind::FingerMove, move.to);
        post(Input::Event::Kind::FingerUp, move.to);
    }

    Object behind_;
    bool begun_ = false;
};

const auto described = Describe<GalleryMatch3>("GalleryMatch3")
                           .Field("level", &GalleryMatch3::level)
                           .Field("place", &GalleryMatch3::place)
                           .Field("plays", &GalleryMatch3::plays)
                           .Operation("Play", &GalleryMatch3::Play)
                           .Operation("Open", &GalleryMatch3::Open)
                           .Operation("More", &GalleryMatch3::More)
                           .Operation("Turn", &GalleryMatch3::Turn);

}  // namespace
