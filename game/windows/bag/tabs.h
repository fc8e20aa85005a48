// The tabs of bag, shop and album, and the title that names the selected one.
#pragma once

#include "engine/assets/terms.h"
#include "engine/template/forms.h"
#include "game/data/tools/formatting.h"
#include "game/ui/rect_widgets.h"

// Returns a title such as "Shop: Talismans".
inline std::string NameOfGroup(std::string_view window_term, std::string_view group_term) {
    const bool french = Terms::Language() == "fr";
    return Text::Cat(GameCoreData::GetTranslation(window_term), french ? " : " : ": ",
                     GameCoreData::GetTranslation(group_term));
}

inline void LightTab(const FormObject& tabs, int tab) {
    for (const Object& side : tabs.All()) {
        for (int n = 0; n <= 6; n++) {
            side.Child(Text::Cat("Selector", n, "/button_selected/image")).SetActive(n == tab);
        }
    }
}
