// pictures.xml says which sources become pictures:
//   <Pictures zoom="1">                                          pixels a unit, unless a sheet's data-zoom says otherwise
//     <Sheet file="*.svg"/>                                      all parts of these sheets, under their ids
//     <Sheet file="town.svg" state="night" name="{id}_night"/>   with another class on the root ("{id}": each its own)
//     <Picture name="ItemBig/inventory_201" icon="fluent-emoji:candle" plate="item"/>
//     <Picture each="../../xml_short/texts/items.xml" name="item_{ID}" icon="{sign}" plate="item {color}"/>
//                                                                one for each row of a table, filled from its attributes
//     <Picture name="postcard" file="postcard.svg"/>             a whole SVG file
//     <Picture name="town" file="town.svg" tiles="8"/>           cut into 8 x 8 pictures, "town_01" to "town_64" row by row
//     <Picture name="crown" file="attic.svg" part="crown" trim="yes"/>        one element of it, cut free
//     <Picture name="crown_shape" file="attic.svg" part="crown" shape="#2a1838" fit="220"/>  its outline, so large
//     <Picture name="bank_chest_4" same="chest_bronze"/>         one more name for a picture
//   </Pictures>
// A plate is an SVG file in plates/, here or in common_atlas: its <icon> without a name becomes the picture's icon.
// What follows its name becomes the class of its root.
#pragma once

#include <filesystem>
#include <vector>

#include "tools/pack/icons.h"
#include "tools/pack/picture.h"

std::vector<Picture> ReadPictures(const std::filesystem::path& folder, Icons& icons);
