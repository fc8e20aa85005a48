// The icon packages: thousands of pictures in one JSON file a package. An <icon> element of an SVG source names one
// of them, "fluent-emoji:candle", and says where it stands:
//   <icon name="game-icons:dragon-head" x="100" y="90" size="96" color="#caa24a" transform="rotate(12)"/>
// x, y is its middle; color is for one-colour signs; other attributes stay on the group around it.
// librsvg draws turned filters with jagged edges, so an icon is drawn upright and large once, and then placed.
#pragma once

#include <filesystem>
#include <map>
#include <mutex>
#include <pugixml.hpp>
#include <string>

class Icons {
public:
    explicit Icons(std::filesystem::path folder) : folder_(std::move(folder)) {}
    std::filesystem::path Packages() const { return folder_.parent_path(); }      // npm's folder

    // Tells apart the versions of the packages that the icons below this element come from.
    std::string VersionsFor(pugi::xml_node svg);

    // Puts pictures in the place of all <icon> elements. Throws when there is no such icon.
    void Place(pugi::xml_node svg);

private:
    struct Package {
        std::string version;
        std::once_flag read;
        std::string json;             // 100 MB in one case: read only when an icon was never drawn before
    };

    Package& PackageOf(const std::string& icon);
    std::string SvgOf(const std::string& icon, const std::string& color);
    std::string Upright(const std::string& icon, const std::string& color);    // a PNG file

    std::filesystem::path folder_;
    std::mutex lock_;
    std::map<std::string, Package> packages_;
};
