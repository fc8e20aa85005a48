#include "engine/base/plain_files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cerrno>
#include <cstdint>

namespace Files {

OpenFile::OpenFile(const std::filesystem::path& file, int flags, mode_t mode) {
    // With O_NONBLOCK this also fails while another program, such as a file server, holds the file.
    for (int tries = 100; (fd_ = open(file.c_str(), flags | O_CLOEXEC, mode)) < 0; tries--) {
        if (errno != EWOULDBLOCK || tries == 0) return;
        usleep(10'000);
    }
}

OpenFile::~OpenFile() {
    if (fd_ >= 0) close(fd_);
}

bool OpenFile::Write(std::string_view content) const {
    while (!content.empty()) {
        const ssize_t written = write(fd_, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        content.remove_prefix(static_cast<size_t>(written));
    }
    return true;
}

bool OpenFile::Flush() const { return fsync(fd_) == 0; }

std::optional<std::string> ReadPlain(const std::filesystem::path& file, size_t limit) {
    const OpenFile in(file, O_RDONLY | O_NONBLOCK);  // opening a pipe would block
    struct stat facts {};
    if (!in || fstat(*in, &facts) != 0 || !S_ISREG(facts.st_mode)) return {};
    if (static_cast<uint64_t>(facts.st_size) > limit) return {};
    std::string content(static_cast<size_t>(facts.st_size), '\0');
    size_t got = 0;
    while (got < content.size()) {
        const ssize_t more = read(*in, content.data() + got, content.size() - got);
        if (more < 0 && errno == EINTR) continue;
        if (more < 0) return {};
        if (more == 0) break;  // it has just become shorter
        got += static_cast<size_t>(more);
    }
    content.resize(got);
    return content;
}

std::string Pack(std::string_view content) {
    uLongf size = compressBound(content.size());
    std::string packed(size, '\0');
    compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(content.data()),
              content.size(), Z_BEST_COMPRESSION);
    packed.resize(size);
    return packed;
}

std::optional<std::string> Unpack(std::string_view packed, size_t limit) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) return {};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(std::min<size_t>(packed.size(), UINT32_MAX));
    std::string content;
    int state = Z_OK;
    while (state == Z_OK && content.size() <= limit) {
        char piece[1 << 16];
        stream.next_out = reinterpret_cast<Bytef*>(piece);
        stream.avail_out = sizeof piece;
        state = inflate(&stream, Z_NO_FLUSH);
        content.append(piece, sizeof piece - stream.avail_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END || content.size() > limit) return {};
    return content;
}

}  // namespace Files
