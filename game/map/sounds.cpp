#include "game/map/sounds.h"

#include "game/flow/media/never_die_update.h"

namespace {

Ref<Music> FindMusic() { return Object::Find("MUSIC").Get<Music>(); }

}  // namespace

void MapSounds::ResourcesLoadSounds() {
    audio_itemsfall.Add("sounds/MapItemsFall");
    audio_itemsfly.Add("sounds/MapItemsFly");
    audio_itemfound.Add("sounds/MapItemFound");
}

void MapSounds::Play(std::string_view name) {
    const Ref<NeverDieUpdate> player = Object::Find("NeverDieUpdate").Get<NeverDieUpdate>();
    if (player) player->Play(name);
}

void MapSounds::MusicSwitchTo(MusicID music_id) {
    if (const Ref<Music> music = FindMusic()) music->MusicSwitchTo(music_id);
}
void MapSounds::MusicTrailerStart() {
    if (const Ref<Music> music = FindMusic()) music->MusicTrailerStart();
}
void MapSounds::MusicUpdateMute() {
    if (const Ref<Music> music = FindMusic()) music->Mute();
}
void MapSounds::MusicUpdateUnMute() {
    if (const Ref<Music> music = FindMusic()) music->UnMute();
}
