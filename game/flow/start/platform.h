// What the start asks of the platform's glue, which defines it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Glue {

bool IsInited();                             // it has done all that the game waits for
std::string DynXmlShortFileName();           // tables delivered after the release; or empty
std::optional<std::string> GetPlayerName();  // none: the social hub knows no player

}  // namespace Glue
