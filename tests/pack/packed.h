// A small content folder, the packer's run over it, and a look into the bundles that come out.
#pragma once

#include <array>
#include <filesystem>
#include <string>
#include <vector>

class Packed {
public:
    Packed();
    ~Packed();

    void Write(const std::string& file, const std::string& content) const;  // below content/
    void Remove(const std::string& bundle) const {
        std::filesystem::remove_all(folder_ / "content" / bundle);
    }
    bool Pack(const std::string& options = "");        // false: the packer refused
    const std::string& Said() const { return said_; }  // on the last run
    std::filesystem::path Archive(const std::string& name) const { return folder_ / "out" / (name + ".zip"); }

    std::string Read(const std::string& bundle, const std::string& file) const;
    std::vector<std::string> Row(const std::string& bundle, const std::string& picture) const;
    // Red, green, blue and alpha of a pixel of a picture; also outside of it, where its edges repeat.
    std::array<int, 4> Pixel(const std::string& bundle, const std::string& picture, int x, int y) const;

private:
    std::filesystem::path folder_;
    std::string said_;
};
