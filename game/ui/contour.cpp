#include "game/ui/contour.h"

#include "engine/draw/image.h"

namespace {
const auto described = Describe<ShaderControlContourOnOff>("ShaderControlContourOnOff");
}  // namespace

void ShaderControlContourOnOff::SetOn(bool on) {
    if (const Ref<Image> image = object.Get<Image>()) image->look = on ? Look::Contour : Look::Plain;
}

void ShaderControlContourOnOff::DoFlash() {
    if (const Ref<Image> image = object.Get<Image>()) {
        image->look = Look::Brighten;
        image->look_strength = 0.6f;
    }
}
