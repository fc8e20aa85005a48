// What was made once is kept in the user's cache folder, under the hash of everything that it was made from.
// Several packers may use it at once.
#pragma once

#include <filesystem>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

// The hash of some texts, in order; "a", "bc" differs from "ab", "c".
std::string HashOf(std::initializer_list<std::string_view> parts);

std::string ReadFile(const std::filesystem::path& file);                      // throws when it can't
void WriteFile(const std::filesystem::path& file, std::string_view content);  // all or nothing; throws

namespace Cache {

bool Has(const std::string& key);
std::optional<std::string> Read(const std::string& key);
void Write(const std::string& key, std::string_view content);

// Removes what no run has asked for in two months.
void Tidy();

}  // namespace Cache
