// Files to read, wherever they lie: in a zip archive or below a plain folder. An archive comes from outside
// and may be damaged or malicious: files have a size limit, and no name reaches anything that is not in it.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/files.h"

class Archive {
public:
    static std::shared_ptr<Archive> Open(const Files::Path& file);  // none, with a line in the log
    ~Archive();
    Archive(const Archive&) = delete;
    Archive& operator=(const Archive&) = delete;

    const std::vector<std::string>& List() const { return files_; }  // "texts/Tasks/tasks_data.xml", in order
    std::optional<std::string> Read(const std::string& file) const;

private:
    Archive(const Files::Path& file, int number);
    void ListFiles();

    std::string file_, root_;  // on disk; and where PhysicsFS shows it
    std::vector<std::string> files_;
};
