#include "engine/draw/image.h"

#include "engine/draw/painter.h"

namespace {

const auto described = Describe<Image>("Image")
                           .Field("pic", &Image::picture)
                           .Field("color", &Image::color)
                           .Field("look", &Image::look,
                                  {{"plain", Look::Plain},
                                   {"contour", Look::Contour},
                                   {"flash", Look::Flash},
                                   {"brighten", Look::Brighten},
                                   {"spotlight", Look::Spotlight}})
                           .Field("look_color", &Image::look_color)
                           .Field("look_strength", &Image::look_strength);

}  // namespace

Vec2 Image::ArtSize(float) const { return picture.Size(); }

void Image::Draw(Painter& painter, const Placed& placed) const { painter.Draw(picture, placed, placed.box, color); }
