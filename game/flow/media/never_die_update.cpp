#include "game/flow/media/never_die_update.h"

namespace {

const auto described = Describe<NeverDieUpdate>("NeverDieUpdate");

struct InterfaceSound {
    std::string_view key, clip;
    float volume;
};
constexpr InterfaceSound kSounds[] = {
    {"audio_unlock1", "sounds/final_hounlock_crystal", 0.2f},
    {"audio_unlock2", "sounds/final_okno_nagradu_pobeda", 0.2f},
    {"audio_btnclose", "sounds/final_ButtonClose", 0.4f},
    {"audio_btnclick", "sounds/final_ButtonClick", 0.4f},
    {"audio_btnselector", "sounds/final_SelectorClick", 0.2f},
    {"audio_btnbuy", "sounds/final_ButtonBuy", 0.2f},
    {"audio_windowinpaper", "sounds/final_windowinpaper", 0.2f},
    {"audio_windowout", "sounds/WindowOut", 1},
    {"audio_final_add_quest_icon", "sounds/final_add_quest_icon", 0.2f},
    {"audio_final_remove_quest_icon", "sounds/final_remove_quest_icon", 0.2f},
    {"audio_final_questbar_slide", "sounds/final_questbar_slide", 0.2f},
    {"audio_window_bank_in", "sounds/WindowBankIn", 0.2f},
    {"audio_button_collection", "sounds/final_ButtonCollection", 0.2f},
    {"audio_ho_itemfound", "sounds/final_HOItemFound", 1},
    {"audio_treasurychest", "sounds/TreasuryChest", 1},
    {"audio_hoitemsfall", "sounds/final_HOItemsFall", 1},
};

}  // namespace

void NeverDieUpdate::Awake() {
    for (const InterfaceSound& sound : kSounds) {
        AudioListSource& list = sounds_[sound.key];
        list.Add(sound.clip);
        list.SetVolume(sound.volume);
    }
}

void NeverDieUpdate::Play(std::string_view snd_name) {
    const auto list = sounds_.find(snd_name);
    if (list != sounds_.end()) list->second.Play();
}
