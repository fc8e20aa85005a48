// Facts about the machine that the game runs on. Tests steer them through Device::Facts.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/files.h"

namespace Device {

struct Facts {
    Files::Path save_folder;      // progress and settings; never cleaned by the system
    Files::Path cache_folder;     // what can be made or fetched again
    Files::Path program_folder;   // the read-only files that ship with the game
    Files::Path shared_folder;    // where the players of this computer meet; empty: in their own save folder
    std::string language = "en";  // code of the system's language
    std::string name;             // what its owner calls it
    int memory_mb = 4096;
    float dpi = 160;
    std::function<std::optional<uint64_t>(const Files::Path&)> free_bytes;  // none: unknown
};

// What the system says. The player's folders carry the program's name; they are made when something is
// written.
Facts Find(std::string_view program);

Facts& Current();  // found at the first call, under the name of the running file

}  // namespace Device
