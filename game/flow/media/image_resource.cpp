#include "game/flow/media/image_resource.h"

#include "engine/assets/bundle.h"
#include "engine/draw/image.h"
#include "game/flow/media/assets.h"

namespace {

const auto described =
    Describe<ImageResource>("ImageResource").Field("image_name", &ImageResource::image_name);

// The placeholder for a picture that is missing or not downloaded yet.
std::string_view StandIn(std::string_view path) {
    const std::string folder = Text::Lower(path.substr(0, path.find('/') + 1));
    if (folder == "itembig/" || folder == "itemsmall/" || folder == "collection/")
        return "ItemBig/inventory_49";
    return folder == "hostartimage/" ? "HOStartImage/ho_start_top_image_ho0" : "";
}

}  // namespace

void ImageResource::SetImageName(std::string_view name) {
    if (image_name == name) return;
    image_name = name;
    Show();
}

void ImageResource::Update() {
    if (revision_ != Assets::Revision()) Show();
}

void ImageResource::Show() {
    const Ref<Image> image = object.Get<Image>();
    if (!image) return;
    image->picture = BundleAssetManager::LoadSprite(image_name);
    if (image->picture == Picture::Find("transparent"))
        image->picture = BundleAssetManager::LoadSprite(StandIn(image_name));
    revision_ = Assets::Revision();
}
