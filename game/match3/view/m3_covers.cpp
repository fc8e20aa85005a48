#include "game/match3/view/m3_covers.h"

#include "engine/base/text.h"
#include "game/match3/rules/level_text.h"
#include "game/match3/view/m3_data.h"
#include "game/ui/rect_content.h"

namespace {

const auto gift = Describe<M3GiftBox>("M3GiftBox")
                      .Field("sprRocketH", &M3GiftBox::sprRocketH)
                      .Field("sprRocketV", &M3GiftBox::sprRocketV)
                      .Field("sprPackage", &M3GiftBox::sprPackage)
                      .Field("sprColorBomb", &M3GiftBox::sprColorBomb)
                      .Field("sprIngredient", &M3GiftBox::sprIngredient);
const auto plant = Describe<M3PlantBox>("M3PlantBox")
                       .Field("sprBase", &M3PlantBox::sprBase)
                       .Field("sprGrade1", &M3PlantBox::sprGrade1)
                       .Field("sprGrade2", &M3PlantBox::sprGrade2);
const auto kit = Describe<M3ColorKit>("M3ColorKit");

Picture Of(const std::vector<Picture>& pictures, int index) {
    const bool known = index >= 0 && index < static_cast<int>(pictures.size());
    return known ? pictures[static_cast<size_t>(index)] : Picture::Find("transparent");
}

}  // namespace

void M3GiftBox::Show(char holds, const M3BlastData& data) {
    const Picture picture = holds == 'X'                   ? sprRocketH
                            : holds == 'Y'                 ? sprRocketV
                            : holds == 'M'                 ? sprPackage
                            : holds == 'J'                 ? data.IconOf(Match3::Thing::Pinata)
                            : holds == 'K' || holds == 'L' ? Of(sprIngredient, holds - 'K')
                            : holds >= 'N'                 ? Of(sprColorBomb, holds - 'N')
                            : holds >= 'A'                 ? data.PieceOf(holds - 'A')
                                                           : Picture::Find("transparent");
    RectLib::SetIcon(object.Child("giftbox/down/image"), picture);
}

void M3PlantBox::Show(int colour) {
    RectLib::SetIcon(object.Child("flower/stage0"), Of(sprBase, colour));
    RectLib::SetIcon(object.Child("flower/stage1"), Of(sprGrade1, colour));
    RectLib::SetIcon(object.Child("flower/stage2"), Of(sprGrade2, colour));
}

void M3ColorKit::Show(const std::vector<int>& colours) {
    colours_ = colours;
    for (size_t i = 0; i < colours.size(); i++) {
        object.Child(Text::Cat("Chest/Segment", i + 1, "/Color", colours[i] + 1)).SetActive(true);
    }
}

Object M3ColorKit::Take(int colour) {
    for (size_t i = 0; i < colours_.size(); i++) {
        if (colours_[i] != colour) continue;
        const Object segment = object.Child(Text::Cat("Chest/Segment", i + 1));
        RectLib::SetAnimatorTrigger(object.Child("Chest/Chest"), "EFFECT");
        RectLib::SetAnimatorTrigger(segment, "EFFECT");
        return segment;
    }
    return object;
}
