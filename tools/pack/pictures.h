// pictures.xml says which sources become pictures:
//   <Pictures zoom="1">                                          pixels a unit, unless a sheet's data-zoom says otherwise
//     <Sheet file="*.svg"/>                                      all parts of these sheets, under their ids
//     <Sheet file="town.svg" state="night" name="{id}_night"/>   with another class on the root ("{id}": each its own)
//     <Picture name="ItemBig/inventory_201" icon="fluent-emoji:candle" plate="item"/>
//     <Picture each="../../xml_short/texts/items.xml" name="item_{ID}" icon="{sign}" plate="item {color}"/>
//                                                                one for each row of a table, filled from its attributes
//     <Picture name="postcard" file="postcard.svg"/>             a whole SVG file
//     <Picture name="bank_chest_4" same="chest_bronze"/>         one more name for a picture
//   </Pictures>
// A plate is an SVG file in plates/, here or in common_atlas: its <icon> without a name becomes the picture's icon.
// What follows its name becomes the class of its root.
#pragma once

#include <array>
#include <filesystem>
#include <string>
#include <vector>

#include "tools/pack/bitmap.h"
#include "tools/pack/icons.h"
#include "tools/pack/report.h"

struct Picture {
    std::string name;
    Place place;                          // where it is asked for
    double width = 0, height = 0;         // in units
    std::array<double, 4> cut{};          // left, top, right, bottom
    int pixels_wide = 0, pixels_high = 0;
    std::string svg{};                    // what to draw, with its <icon> elements
    std::string key{};                    // under which the drawn picture is kept; equal pictures have equal keys
};

std::vector<Picture> ReadPictures(const std::filesystem::path& folder, Icons& icons);
Picture Card(const std::string& name, const Place& place);      // stands for art that nobody has drawn yet

void Draw(const Picture& picture, Icons& icons);                // into the cache
Bitmap Drawn(const Picture& picture);                           // out of it
