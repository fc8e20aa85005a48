// What the start asks of the platform's side, which defines it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Glue {

bool IsInited();                                   // it has done all that the game waits for
std::string DynXmlShortFileName();                 // tables delivered after the release; or empty
std::optional<std::string> GetPlayerName();        // none: the social hub knows no player

}  // namespace Glue

namespace zevro {

// Whatever becomes of the offer comes back: GameFlow hears of the one called "landing", also when there is
// none.
void ShowOffer(std::string_view placement);
void report_mode_tick(std::string_view mode_id);   // a frame in this mode

}  // namespace zevro
