// Opens the game's windows. The map and all that lies below the windows call them here; each window's own
// source file defines its opener.
#pragma once

#include <functional>
#include <string_view>

#include "game/ui/asks.h"                      // the openers that widgets call, too

namespace Launcher {

// One question, two answers; texts are terms, an empty title leaves it out, an answer may have nothing to do.
void PrefabWndYesNo(std::string_view term_title, std::string_view term_text, std::string_view term_button_yes,
                    std::string_view term_button_no, std::function<void()> callback_yes,
                    std::function<void()> callback_no);
void PrefabWndWarning(std::string_view term_title, std::string_view term_text, std::string_view term_button);

void PrefabWndOptions();
void PrefabWndLegal();

// ---- Live events, by their items
void PrefabWndAuction(int ID);
void PrefabWndLottery(int ID);
void PrefabWndBattlePass(int ID);
void PrefabWndKingPatent();
void PrefabWndLoginReward();

// ---- For developers
void PrefabWndCheat();
void PrefabWndLevelEstimate();

}  // namespace Launcher
