#include "game/windows/bag/sharing.h"

#include <nlohmann/json.hpp>

#include "engine/base/text.h"
#include "game/data/items/inventory.h"
#include "game/data/items/items.h"
#include "game/data/tools/formatting.h"
#include "game/map/platform.h"

using namespace GameCoreData;

namespace {

constexpr const char* kPage = "https://mornvale.example/";
constexpr const char* kPicture = "https://mornvale.example/wishes.png";

}  // namespace

void ShareWishes() {
    std::string wishes;
    for (int i = 0; i < WishInvItemCount(); i++)
        wishes += (i > 0 ? ", " : "") + GetTranslation(ShopItemGetTitle(WishInvItemGet(i)));
    const std::string text = Text::Cat(GetTranslation("Facebook_send_post"), " ", wishes);
    const nlohmann::ordered_json post = {{"name", GetTranslation("Facebook_send_title")},
                                         {"caption", text},
                                         {"message", text},
                                         {"link", kPage},
                                         {"picture", kPicture}};
    Glue::FacebookPost(post.dump());
}
