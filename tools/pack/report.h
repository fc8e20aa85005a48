// What the packer tells the person who runs it: how far it is, and what is wrong with the content, by file
// and line. May be called from any thread.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "engine/base/text.h"

struct Place {
    std::filesystem::path file;
    int line = 0;  // 0: the file as a whole

    std::string Name() const { return line ? Text::Cat(file.string(), ":", line) : file.string(); }
};

namespace Report {

// One line that is written over on a terminal; elsewhere a new line every few seconds.
void Progress(size_t done, size_t total, std::string_view what);
void Say(std::string_view line);

void Error(const Place& place, std::string_view text);  // the run fails, but goes on to find further errors
void Warning(const Place& place, std::string_view text);
int Errors();

}  // namespace Report
