// An author's folder on its way to a bundle. The folders of both are named after the kinds of content:
// texts, templates, scenes, data go in as they are; pictures and sounds are made from their sources.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/pack/clips.h"
#include "tools/pack/jobs.h"
#include "tools/pack/pictures.h"

class BundleFolder {
public:
    // Reads and checks everything, but draws nothing.
    BundleFolder(const std::filesystem::path& folder, Icons& icons);

    const std::string& Name() const { return name_; }
    const std::vector<Picture>& Pictures() const { return pictures_; }
    const Picture* Find(std::string_view picture) const;  // by the last part of its name
    bool IsBundle() const { return has_content_; }        // or just a folder with notes
    void AddCard(const std::string& picture, const Place& place);

    // Is this archive what Write would make?
    bool Matches(const std::filesystem::path& archive) const;

    std::vector<Job> MissingArt(Icons& icons) const;  // drawing and rendering what the cache lacks
    void Write(const std::filesystem::path& archive, unsigned cores);

private:
    void ReadFiles(const std::filesystem::path& folder);
    void CheckTwins() const;
    std::string Recipe() const;  // the hash of everything that is in the bundle
    void AddPages(std::map<std::string, std::string>& files, unsigned cores);

    std::string name_;
    bool has_content_ = false;
    std::map<std::string, std::string> files_;            // by their names in the archive
    std::map<std::string, Place> places_;                 // where each comes from
    std::map<std::string, std::filesystem::path> fonts_;  // likewise, with the files to take
    std::vector<Picture> pictures_;
    std::vector<Clip> clips_;
};
