// The ways to play a hidden-object scene. Each play has a search kind (what the list shows) and a screen mode
// (what the scene looks like); the combinations that the game offers are the game modes. By day an anomaly
// can replace the mode.
#pragma once

#include <array>
#include <string_view>

namespace GameCoreData {

enum class HOKindCode { TEXT, PAIRS, SILHUETTE, MIRROR, TEXT_REVERSE, TEXT_ABRACADABRA };
enum class HOScreenMode { NORMAL, UPSIDEDOWN, NIGHT, SPLITSCR_PAST, SPLITSCR_MIRROR };
enum class HOAnomalyType { None, CrazyTimer, LetterDisappearance, Hallucinations, UpsideDown };
inline constexpr std::string_view kAnomalyNames[] = {"None", "CrazyTimer", "LetterDisappearance",
                                                     "Hallucinations", "UpsideDown"};
enum class HOGameMode { TEXT, PAIRS, SILHUETTE, PAST, NIGHT, ABRACADABRA, REVERSE, MIRROR };

struct HOModePair {
    HOKindCode kind = HOKindCode::TEXT;
    HOScreenMode screen = HOScreenMode::NORMAL;

    friend bool operator==(HOModePair, HOModePair) = default;
};

inline constexpr int kGameModes = 8;
inline constexpr std::string_view kModeNames[kGameModes] = {"TEXT",  "PAIRS",       "SILHUETTE", "PAST",
                                                            "NIGHT", "ABRACADABRA", "REVERSE",   "MIRROR"};
inline constexpr std::array<HOModePair, kGameModes> HOModeCode = {{
    {HOKindCode::TEXT, HOScreenMode::NORMAL},
    {HOKindCode::PAIRS, HOScreenMode::NORMAL},
    {HOKindCode::SILHUETTE, HOScreenMode::NORMAL},
    {HOKindCode::TEXT, HOScreenMode::SPLITSCR_PAST},
    {HOKindCode::TEXT, HOScreenMode::NIGHT},
    {HOKindCode::TEXT_ABRACADABRA, HOScreenMode::NORMAL},
    {HOKindCode::TEXT_REVERSE, HOScreenMode::NORMAL},
    {HOKindCode::TEXT, HOScreenMode::SPLITSCR_MIRROR},
}};

}  // namespace GameCoreData
