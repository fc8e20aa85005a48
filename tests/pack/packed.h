// Runs the packer over a small content folder and reads the resulting bundles.
#pragma once

#include <array>
#include <filesystem>
#include <string>
#include <vector>

class Packed {
public:
    Packed();
    ~Packed();

    void Write(const std::string& file, const std::string& content) const;  // path below content/
    void Remove(const std::string& bundle) const {
        std::filesystem::remove_all(folder_ / "content" / bundle);
    }
    bool Pack(const std::string& options = "");        // false if the packer reported an error
    const std::string& Said() const { return said_; }  // output of the last run
    std::filesystem::path Archive(const std::string& name) const { return folder_ / "out" / (name + ".zip"); }

    std::string Read(const std::string& bundle, const std::string& file) const;
    std::vector<std::string> Row(const std::string& bundle, const std::string& picture) const;
    // The colour of a pixel as red, green, blue, alpha. Also works outside the picture, where its edges
    // repeat.
    std::array<int, 4> Pixel(const std::string& bundle, const std::string& picture, int x, int y) const;

private:
    std::filesystem::path folder_;
    std::string said_;
};
