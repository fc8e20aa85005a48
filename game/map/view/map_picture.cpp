#include "game/map/view/map_picture.h"

#include "engine/base/screen.h"

namespace {

const auto described = Describe<MapPicture>("MapPicture").Field("fine", &MapPicture::fine);

constexpr float kCoarsePixels = 0.5f;  // pixels for each map unit in the coarse picture
constexpr float kStretch = 1.2f;       // the largest scale at which it still looks sharp

}  // namespace

void MapPicture::Update() {
    const float pixels = object.ToCanvas().a * Screen::PixelsPerUnit();
    fine.SetActive(pixels > kCoarsePixels * kStretch);
}
