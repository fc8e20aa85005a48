// Shows a picture that is too rarely used for a bundle: a PNG file beside the shipped bundles, given by its
// path without ".png". The last few pictures stay in memory.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/component.h"

class ImageStreaming : public Component {
public:
    std::string image_name;

    void SetImageName(std::string_view name);

    ~ImageStreaming() override { Leave(); }  // needed for images that were never active, too
    void Awake() override { Show(); }

private:
    void Show();
    void Leave();  // this image no longer uses the picture

    std::string shown_;
};
