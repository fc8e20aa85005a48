// What the map and its windows ask of the platform's glue, which defines it.
#pragma once

#include <string_view>

namespace Glue {

bool ForceShowPopup(std::string_view popupName);       // the platform's own; false: it doesn't come
void ReportIngameProgress();                           // to the social hub: where the progress lies, and how far it is

}  // namespace Glue
