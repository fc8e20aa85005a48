// The part of Files that needs no log. The platform library compiles this, too.
#pragma once

#include <sys/types.h>

#include <cstddef>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Files {

// Closes itself.
class OpenFile {
public:
    OpenFile(const std::filesystem::path& file, int flags, mode_t mode = 0666);  // as for open()
    ~OpenFile();
    OpenFile(const OpenFile&) = delete;

    explicit operator bool() const { return fd_ >= 0; }
    int operator*() const { return fd_; }
    bool Write(std::string_view content) const;  // all of it
    bool Flush() const;                          // to the disk

private:
    int fd_;
};

// Reads a complete regular file. Returns nothing if it is missing, unreadable or too long.
std::optional<std::string> ReadPlain(const std::filesystem::path& file, size_t limit = 512u << 20);

// Zlib streams (RFC 1950), level 9. Unpack returns nothing if the stream is damaged or larger than `limit`.
std::string Pack(std::string_view content);
std::optional<std::string> Unpack(std::string_view packed, size_t limit = 64u << 20);

}  // namespace Files
