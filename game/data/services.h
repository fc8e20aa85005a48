// Small services that every room uses: the debug log, the game's clock and days, and which window is on top.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace GameCoreData {

void DbgLog(std::string_view line);

// Hooks for trackers that this build does not have. Their calls mark the moments worth tracking.
inline void TrackEventSimple(std::string_view /*name*/) {}
inline void TrackEventComplex(std::string_view /*name*/, const std::map<std::string, std::string>&) {}
inline void LogInvResourceChangeEx(std::string_view /*mode*/, int /*item_id*/, int /*count*/,
                                   std::string_view /*channel*/, std::string_view /*source*/) {}
inline void PerkAvailableAdd(int /*perk_id*/) {}

// Seconds since 1 January of the year 1, local time. A clock that the player sets back during play changes
// nothing; time spent away counts.
double GetSysCurTime();
int SystemGetCurrentDay();  // changes at local midnight
inline constexpr int kSecondsPerDay = 86400;

inline int FirstDayGameStarted = 0;  // 0: not known yet
int GetPlayerLifeTimeDay();

// Windows on the screen, the top one last. A window shown again keeps its place.
inline std::vector<std::string> lstOpenWindows;
bool CanBeLoggedUiElement(std::string_view name, std::string_view category);  // counts as a window
void ShowUiElement(std::string_view name, std::string_view category, bool instant);
void HideUiElement(std::string_view name, std::string_view category, bool instant);
std::string_view GetTopWindow();  // empty when there is none
bool IfOpenAndTopWindow(std::string_view name);

// A screen of the platform (more games, the social hub, its first page) covers the game.
inline bool bMoreGamesMaximized = false, bQORNMaximized = false, bLandingPageMaximized = false;

// The platform's own offers and popups that are on the screen now.
inline std::vector<std::string> QORNOfferOpenList, QORNPopupOpenList;
void QORNOfferOpenListAdd(std::string_view name);
void QORNOfferOpenListRemove(std::string_view name);
bool QORNOfferOpenListIsEmpty();
void QORNPopupOpenListAdd(std::string_view name);
void QORNPopupOpenListRemove(std::string_view name);
bool QORNPopupOpenListIsEmpty();

}  // namespace GameCoreData
