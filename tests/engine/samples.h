// Small files that tests make for themselves: folders, zip archives, sounds.
#pragma once

#include <map>
#include <string>

#include "engine/base/files.h"

// A folder of its own for one test, gone with it.
class TestFolder {
public:
    TestFolder();
    ~TestFolder();
    TestFolder(const TestFolder&) = delete;

    Files::Path operator/(const Files::Path& name) const { return path_ / name; }
    void Write(const Files::Path& name, const std::string& content) const;  // makes folders on the way
    void Write(const std::map<std::string, std::string>& files) const;

private:
    Files::Path path_;
};

std::string Zip(const std::map<std::string, std::string>& files);

// A tone of 440 Hz at half volume, as an Ogg Vorbis file.
std::string Tone(double seconds, int rate = 48000, int channels = 2);
