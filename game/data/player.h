// Who plays, and what is known about the progress that was loaded for them.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "game/data/versions.h"

namespace GameCoreData {

inline std::string DatabaseUserID;
inline std::string PlayerName;  // empty: a newcomer, whom everybody calls by the term PLAYER_NAME
inline void SetPlayerName(std::string_view name) { PlayerName = name; }

// The loaded progress: the layout of its file, the game that wrote it, and whether content was still missing
// then.
inline constexpr uint32_t GAME_CORE_VERSION = 26;  // the layout that this game writes
inline uint32_t GAME_LOADED_VERSION = 0;           // 0: a new game
inline std::string GAME_LOADED_FULL_VERSION{kFirstFullVersion};
inline bool AreAllBundlesWereLoadedFromWeb = false;  // despite its name: downloads were pending

// The group in which the player tests variants of the game; stopped: it no longer counts.
inline uint32_t ab_group = 0;
inline bool ab_stopped = false;

// Progress from another device takes over: the map loads again. Until then nothing may be saved.
inline bool MapSceneReloadingNow = false;
// The next load then tells the platform the level and adds these items (see lstValuableItem).
inline bool bReportIncLevel = false;
inline std::optional<std::map<std::string, std::pair<int, int>>> lstValuableItemDif;

}  // namespace GameCoreData
