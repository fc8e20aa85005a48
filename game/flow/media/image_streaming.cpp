#include "game/flow/media/image_streaming.h"

#include "engine/base/by_name.h"
#include "engine/base/time.h"
#include "engine/draw/image.h"
#include "game/flow/media/bundles.h"

namespace {

const auto described =
    Describe<ImageStreaming>("ImageStreaming").Field("image_name", &ImageStreaming::image_name);

constexpr size_t kKept = 9;

struct Streamed {
    Picture picture;
    int shown = 0;     // number of images that show it
    double asked = 0;  // when it was last requested
};
ByName<Streamed> pictures;

void MakeRoom() {
    if (pictures.size() < kKept) return;
    auto oldest = pictures.end();
    for (auto one = pictures.begin(); one != pictures.end(); ++one) {
        if (one->second.shown == 0 && (oldest == pictures.end() || one->second.asked < oldest->second.asked))
            oldest = one;
    }
    if (oldest == pictures.end()) return;  // every picture is in use
    oldest->second.picture.Release();
    pictures.erase(oldest);
}

Streamed& Get(const std::string& name) {
    const auto known = pictures.find(name);
    if (known != pictures.end()) return known->second;
    MakeRoom();
    Streamed& streamed = pictures[name];
    const Files::Path file = GameCoreData::StreamingAssets() / Text::Cat(name, ".png");
    if (const auto bytes = Files::ReadPlain(file)) streamed.picture = Picture::FromBytes(*bytes, name);
    return streamed;
}

}  // namespace

void ImageStreaming::SetImageName(std::string_view name) {
    if (image_name == name) return;
    image_name = name;
    Show();
}

void ImageStreaming::Show() {
    Leave();
    const Ref<Image> image = object.Get<Image>();
    if (!image) return;
    image->picture = Picture::Find("transparent");
    if (image_name.empty()) return;
    Streamed& streamed = Get(image_name);
    streamed.shown++;
    streamed.asked = Time::Real();
    shown_ = image_name;
    if (streamed.picture) image->picture = streamed.picture;
}

void ImageStreaming::Leave() {
    const auto known = pictures.find(shown_);
    if (known != pictures.end()) known->second.shown--;
    shown_.clear();
}
