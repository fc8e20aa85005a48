// Shows a picture that is too rare for a bundle: a single PNG file beside the bundles that ship with the
// game, named by its path without ".png". The few that were asked for last are kept.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"

class ImageStreaming : public Component {
public:
    std::string image_name;

    void SetImageName(std::string_view name);

    ~ImageStreaming() override { Leave(); }  // also of an image that was never active
    void Awake() override { Show(); }

private:
    void Show();
    void Leave();  // the picture may go, as far as this image is concerned

    std::string shown_;
};
