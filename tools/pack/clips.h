// Sounds are sources too: music/*.abc holds tracks in ABC notation, sounds.txt one recipe a line. The script
// `render` beside this file turns them into OGG files; it is called once for each that is not in the cache.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/pack/report.h"

struct Clip {
    std::string name;  // of the track or recipe
    Place place;
    std::vector<std::string> files{};  // without extension; a track may have several names
    std::string key;                   // under which the result is kept
};

std::vector<Clip> ReadClips(const std::filesystem::path& folder);

void Render(const Clip& clip);           // into the cache
std::string Rendered(const Clip& clip);  // out of it
