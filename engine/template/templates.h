// Builds windows, widgets and scenes from what authors wrote (content/README.md tells the format).
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/picture.h"
#include "engine/scene/object.h"

namespace Templates {

// A copy of a template under `parent`, awake when the call returns. The object is called `name`, or like its
// template. Empty when no open bundle has it; that answer is remembered until another bundle opens.
Object Build(std::string_view path, Object parent, std::string_view name = {});
bool Has(std::string_view path);

// All roots of a scene, awake. False when no open bundle has it. Game code uses Scenes.
bool BuildScene(std::string_view name);
std::vector<Picture> PicturesOfScene(std::string_view name);  // that are seen at once when it stands

// Takes the author's text itself; `source` is named in complaints.
Object BuildText(std::string_view xml, std::string_view source, Object parent, std::string_view name = {});

// Switches the forms of all windows to the screen's present shape. The frame calls it before components
// hear of the change.
void FitForms();

}  // namespace Templates
