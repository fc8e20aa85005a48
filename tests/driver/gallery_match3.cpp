// Plays a board alone, without the level around it.
#include "engine/scene/component.h"
#include "engine/template/templates.h"
#include "game/match3/view/m3_level_manager.h"

namespace {

struct GalleryMatch3 : Component {
    int level = 1;
    int place = 0;  // of a lair: 250 to 252; 0: match-3

    // The screens around it are opened when everything starts.
    void Update() override {
        if (std::exchange(begun_, true)) return;
        const Object zone = Object::Find("M3_attach_zone");
        Templates::BuildScene(place ? "M2" : "M1");
        const Object canvas = Object::Find("TestCanvas"), behind = canvas.Child("M3");
        behind.SetParent(zone, Keep::Local);
        behind.SetIndex(0);
        if (place) {
            for (const Object lair : behind.Child("background").Children())
                lair.SetActive(lair.Name() == std::to_string(place));
        }
        canvas.Destroy();
        const Ref<M3LevelManager> board = Object::Find("M3_HUD").Get<M3LevelManager>();
        if (board && board->LoadLevel(level, place > 0)) board->Play();
    }

    // "call GalleryMatch3.Turn(40,3)": the piece in this cell becomes a keg.
    void Turn(int cell, int kind) {
        if (const Ref<M3LevelManager> board = Object::Find("M3_HUD").Get<M3LevelManager>())
            board->TurnInto(cell, static_cast<Match3::Kind>(kind));
    }

private:
    bool begun_ = false;
};

const auto described = Describe<GalleryMatch3>("GalleryMatch3")
                           .Field("level", &GalleryMatch3::level)
                           .Field("place", &GalleryMatch3::place)
                           .Operation("Turn", &GalleryMatch3::Turn);

}  // namespace
