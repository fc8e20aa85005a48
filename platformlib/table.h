// Small tables on disk: a row a line, its fields separated by tabs.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

using Row = std::vector<std::string>;

std::string WriteRow(const Row& row);  // without its line break; such signs in a field are written as "\n"
std::vector<Row> RowsOf(std::string_view content);
std::vector<Row> ReadTable(const std::filesystem::path& file);  // empty when there is none

// A real file, whole; nothing when it has more than `most` bytes.
std::optional<std::string> ReadFile(const std::filesystem::path& file, size_t most);

// At any moment, also after a crash, the old or the new file is there. False when nothing was changed.
bool WriteTable(const std::filesystem::path& file, const std::vector<Row>& rows);
bool WriteFile(const std::filesystem::path& file, std::string_view content);
