// Shows a picture, given by its path ("ItemBig/inventory_2"), on the image of its object. While no open
// bundle has the picture, a placeholder or nothing is shown; the picture appears once its bundle is open.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"

class ImageResource : public Component {
public:
    std::string image_name;  // a path for BundleAssetManager::LoadSprite; empty: no picture

    void SetImageName(std::string_view name);

    void Awake() override { Show(); }
    void Update() override;

private:
    void Show();

    uint64_t revision_ = 0;  // Assets::Revision when the picture was last looked up
};
