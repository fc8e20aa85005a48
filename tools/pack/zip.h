// Writes zip archives that are the same, byte for byte, whenever their content is.
#pragma once

#include <filesystem>
#include <map>
#include <string>

// `comment` stands at the very end of the archive. Throws what is too large for the format.
std::string Zip(const std::map<std::string, std::string>& files, const std::string& comment);

// The comment of an archive that Zip made; empty when there is none.
std::string ZipComment(const std::filesystem::path& archive, size_t length);
