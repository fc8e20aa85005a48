// How the game writes numbers, times and words, the same in every window.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace GameCoreData {

// With "{0}", "{1}"... replaced by these words.
std::string GetTranslation(std::string_view term, std::initializer_list<std::string> words);
std::string GetTranslation(std::string_view term);      // in the player's language; empty when there is none
std::string GetRomaNumber(int id);                      // I to X, then digits; empty below 1
std::string GetAmoundWithThinSpace(int amount);         // "1 234 567"
inline std::string GetItemOneCounter() { return "1"; }  // beside a single item
std::string GetPercentString();                         // what follows a number: "%" or " %"

// The form of a word that fits a number: 1 day, 2 to 4 days, 5 days; 10 to 14 take the last one.
std::string_view GetStringWithRightEnding(int number, std::string_view one, std::string_view few,
                                          std::string_view many);

std::string GetRemainTimeText(int64_t seconds);  // "09:05:07", from a day and a half on "2 days"
int64_t GetEventRemainTime(int item_id);         // seconds until the item's booster or event ends, or 0

std::string RemoveTagsFromString(std::string_view tagged);  // for places that don't know rich text

}  // namespace GameCoreData
