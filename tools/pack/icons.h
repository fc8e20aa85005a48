// Pictures that stand in other pictures. An <icon> element of an SVG source names one and gives it a place:
//   <icon name="game-icons:dragon-head" x="100" y="90" size="96" color="#caa24a" transform="rotate(12)"/>
// It comes from one of npm's icon packages, thousands of pictures in one JSON file, or is a part of a sheet
// in another bundle: "common_atlas:money_gold".
// x, y is its middle; color is for one-colour signs; other attributes stay on the group around it.
// librsvg draws turned filters with jagged edges, so an icon is drawn upright and large, and then placed.
#pragma once

#include <filesystem>
#include <map>
#include <mutex>
#include <pugixml.hpp>
#include <string>

class Icons {
public:
    Icons(std::filesystem::path packages, std::filesystem::path content)
        : packages_folder_(std::move(packages)), content_(std::move(content)) {}
    const std::filesystem::path& Packages() const { return packages_folder_; }  // npm's folder

    // Tells apart the versions of the icons below this element. Throws when there is no such package or part.
    std::string VersionsFor(pugi::xml_node svg);

    // Puts pictures in the place of all <icon> elements. Throws when there is no such icon.
    void Place(pugi::xml_node svg);

private:
    struct Package {
        std::string version;
        std::filesystem::path file;
        std::once_flag read;
        std::string json;  // 100 MB in one case: read only when an icon was never drawn before
        std::map<std::string, std::string> parts;  // or else a bundle's parts, as SVG documents
    };
    struct Source {
        std::string svg;
        double tall = 1;  // height by width
    };

    Package& PackageOf(const std::string& icon);
    std::string VersionOf(const std::string& icon);
    Source SourceOf(const std::string& icon, const std::string& color);
    std::string Upright(const std::string& icon, const std::string& color);  // a PNG file

    std::filesystem::path packages_folder_, content_;
    std::mutex lock_;
    std::map<std::string, Package> packages_;
};
