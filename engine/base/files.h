// Files that must not be lost, and files that may be damaged.
#pragma once

#include <cstddef>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace Files {

using Path = std::filesystem::path;

// Replaces a file so that at any moment, also after a crash, Read finds either the old or the new content.
// The previous content stays beside it as "<name>.previous". False, with a line in the log, when it failed;
// the old content is then still there. Wait for true before you promise something to another system.
[[nodiscard]] bool Write(const Path& file, std::string_view content);

// Reads a file that Write made. `is_whole` checks the whole content (it may be called for several
// candidates); what it refuses is moved aside as "<name>.damaged" and the previous content is tried. None:
// nothing readable. A file above `limit` bytes counts as damaged.
using Check = std::function<bool(std::string_view)>;
std::optional<std::string> Read(const Path& file, const Check& is_whole, size_t limit = 64u << 20);

// Any other file, as it is. None when it is missing, unreadable or too long.
std::optional<std::string> ReadPlain(const Path& file, size_t limit = 512u << 20);

bool Remove(const Path& file);  // with its previous content; true when nothing is left

bool CanWriteIn(const Path& folder);  // which is made if it is missing

// From now until the program ends, the folder is its own. False: another running program has claimed it.
bool Claim(const Path& folder);

// zlib streams (RFC 1950), level 9. Unpack refuses damaged streams and what would grow beyond `limit`.
std::string Pack(std::string_view content);
std::optional<std::string> Unpack(std::string_view packed, size_t limit = 64u << 20);

}  // namespace Files
