#include "game/windows/speaker.h"

#include "engine/base/text.h"
#include "engine/draw/image.h"
#include "game/data/ids/task_kinds.h"
#include "game/data/items/item_facts.h"
#include "game/data/story/tasks.h"
#include "game/ui/rect_widgets.h"

void ShowSpeaker(const FormObject& holders, int char_id) {
    Picture person = Picture::Find(Text::Cat("character", char_id));
    if (!person) person = Picture::Find("character0");
    if (!person) return;
    for (const Object& holder : holders.All()) {
        Object image = holder.Child("CHAR");
        if (!image) {
            image = Object::Create("CHAR", holder);
            image.Add<Image>();
            image.SetPosition({0, 0});
        }
        image.Get<Image>()->picture = person;
    }
}

void ShowGuide(const FormObject& holders, const FormObject& names) {
    const int guide = GameCoreData::TaskIsAccomplished(GameCoreData::TaskID::kFirstQuest) ? 2 : 1;
    ShowSpeaker(holders, guide);
    names.Set(RectLib::SetFlexibleTitleTerm, GameCoreData::CharItemGetName(guide));
}
