// Files to read, wherever they lie: in a zip archive or below a plain folder. An archive comes from outside
// and may be damaged or malicious: files have a size limit, and no name reaches anything that is not in it.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/files.h"

struct PHYSFS_File;

class Archive : public std::enable_shared_from_this<Archive> {
public:
    static std::shared_ptr<Archive> Open(const Files::Path& file);  // none, with a line in the log
    ~Archive();
    Archive(const Archive&) = delete;
    Archive& operator=(const Archive&) = delete;

    const std::vector<std::string>& List() const { return files_; }  // "texts/Tasks/tasks_data.xml", in order
    std::optional<std::string> Read(const std::string& file) const;

    // A file of which one reads only what one needs. That is quick if it lies in the archive unpacked.
    class Stream {
    public:
        ~Stream();
        Stream(const Stream&) = delete;
        Stream& operator=(const Stream&) = delete;

        int64_t Size() const;
        int64_t Tell() const;
        bool Seek(int64_t at) const;
        size_t Read(void* to, size_t bytes) const;  // less at the end, and where it is damaged

    private:
        friend Archive;
        Stream(std::shared_ptr<const Archive> archive, PHYSFS_File* file)
            : archive_(std::move(archive)), file_(file) {}

        const std::shared_ptr<const Archive> archive_;  // stays open
        PHYSFS_File* const file_;
    };
    std::unique_ptr<Stream> Follow(const std::string& file) const;  // none, with a line in the log

private:
    Archive(const Files::Path& file, int number);
    void ListFiles();

    std::string file_, root_;  // on disk; and where PhysicsFS shows it
    std::vector<std::string> files_;
};
