// texts/fonts.txt says which font files the game's letters come from, a font a line: its name, then files in
// the order in which they are asked for a letter. No font is kept here: they are taken from the system and
// from npm's packages.
#pragma once

#include <filesystem>
#include <map>
#include <string>

// By their names in the archive. `packages` is npm's folder. A font that is not installed is reported.
std::map<std::string, std::filesystem::path> FontsNamedIn(const std::filesystem::path& list,
                                                          const std::filesystem::path& packages);
