// Small operations on texts: joining, parsing, comparing, UTF-8.
// Numbers are read and written the same on every machine: the C locale plays no part.
#pragma once

#include <charconv>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/types.h"

namespace Text {

// Joins texts and numbers: Text::Cat("bundle ", name, " has ", 3, " pictures").
template <class... Parts>
std::string Cat(const Parts&... parts);

std::vector<std::string_view> Split(std::string_view text, char separator);  // "a//b" has three pieces
std::vector<std::string_view> Words(std::string_view text);                  // pieces between white space
std::string_view Trim(std::string_view text);

// The whole text must be a number, white space around it aside; anything else is none.
std::optional<int> Int(std::string_view text);
std::optional<int64_t> Int64(std::string_view text);
std::optional<double> Real(std::string_view text);    // a comma counts as a full stop
std::optional<Color> ColorOf(std::string_view text);  // "#rrggbb", "#rrggbbaa", "red"

std::string Write(double value, int digits = 15);  // with so many digits at most

// By ASCII letters only: what the game's own names, ids and versions are made of.
std::string Lower(std::string_view text);
int CompareNoCase(std::string_view a, std::string_view b);  // in upper case; <0, 0 or >0
bool SameNoCase(std::string_view a, std::string_view b);

// UTF-8. Bytes that are none become U+FFFD.
std::u32string Characters(std::string_view text);
std::string Utf8(std::u32string_view characters);
std::string Utf8(char32_t character);

// Fills "{0}", "{1}"... of a translated text. A broken or unknown place stays as it is.
std::string Fill(std::string_view text, std::initializer_list<std::string_view> values);

}  // namespace Text

// ---- what the templates above need

namespace Text {

inline void Append(std::string& out, std::string_view part) { out += part; }
inline void Append(std::string& out, char part) { out += part; }
template <class Number>
requires std::is_arithmetic_v<Number>
void Append(std::string& out, Number part) {
    if constexpr (std::is_same_v<Number, bool>) {
        out += part ? "true" : "false";
    } else {
        char buffer[40];
        const auto end = std::to_chars(buffer, buffer + sizeof buffer, part).ptr;
        out.append(buffer, end);
    }
}

template <class... Parts>
std::string Cat(const Parts&... parts) {
    std::string out;
    (Append(out, parts), ...);
    return out;
}

}  // namespace Text
