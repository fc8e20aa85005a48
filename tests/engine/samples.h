// Small files for tests: folders, zip archives, sounds.
#pragma once

#include <map>
#include <string>

#include "engine/base/files.h"

// A temporary folder, deleted at the end of the test.
class TestFolder {
public:
    TestFolder();
    ~TestFolder();
    TestFolder(const TestFolder&) = delete;

    Files::Path operator/(const Files::Path& name) const { return path_ / name; }
    void Write(const Files::Path& name, const std::string& content) const;  // creates missing folders
    void Write(const std::map<std::string, std::string>& files) const;

private:
    Files::Path path_;
};

std::string Zip(const std::map<std::string, std::string>& files);

// A tone of 440 Hz at half volume, as an Ogg Vorbis file.
std::string Tone(double seconds, int rate = 48000, int channels = 2);
