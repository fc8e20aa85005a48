// Shows a picture by its path ("ItemBig/inventory_2") on the image of its object. Until some bundle has it, a
// stand-in or nothing is seen; when the bundle arrives, the picture does too. The engine shares and keeps
// what is loaded.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"

class ImageResource : public Component {
public:
    std::string image_name;  // as BundleAssetManager::LoadSprite takes it; empty: nothing

    void SetImageName(std::string_view name);

    void Awake() override { Show(); }
    void Update() override;

private:
    void Show();

    uint64_t revision_ = 0;  // of the open bundles, when it was looked for
};
