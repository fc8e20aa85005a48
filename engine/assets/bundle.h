// A bundle is a package of content on disk: a zip archive that the packer made, or the author's plain folder.
// Whatever lies in it is found by its last path component, without regard to case and without its extension:
// "BundleXMLShort/Tasks/tasks_data" and "TASKS_DATA" are the same asset.
//
// `Bundle` is a handle. Closing a bundle takes everything away that came from it: pictures turn transparent,
// clips can no longer be played. A missing asset is an answer, not an error.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/archive.h"
#include "engine/base/files.h"

struct PicturePlace;

class Bundle {
public:
    // What can be in a bundle. Names are unique within a kind.
    enum class Kind { Text, Template, Scene, Sound, Picture, Data };

    Bundle() = default;
    // Empty, with a line in the log, when it can't be read. The name is the file's without its extension,
    // unless the caller knows better ("scene_3_full" for a file "scene_3_full_<md5>").
    static Bundle Open(const Files::Path& file, std::string_view name = {});
    void Close();

    explicit operator bool() const;  // open
    friend bool operator==(Bundle, Bundle) = default;

    std::string Name() const;
    bool Has(std::string_view asset) const;  // of any kind
    bool Has(Kind kind, std::string_view asset) const;
    std::vector<std::string> Names() const;  // of all assets, in alphabetical order
    std::vector<std::string> Names(Kind kind) const;
    std::optional<std::string> Read(Kind kind, std::string_view asset) const;  // of a picture: its page
    // The same for a worker, who may call it when the bundle is long closed.
    std::function<std::optional<std::string>()> Reading(Kind kind, std::string_view asset) const;
    // For what is too large to be in memory as a whole.
    std::unique_ptr<Archive::Stream> Follow(Kind kind, std::string_view asset) const;
    std::optional<PicturePlace> Find(std::string_view picture) const;

private:
    uint32_t id_ = 0;
};

// Where a picture lies: a part of an atlas page, a PNG file with premultiplied colours.
struct PicturePlace {
    Bundle bundle;
    std::string page;                                // the same text for all pictures of one page
    int x = 0, y = 0, w = 0, h = 0;                  // pixels in the page, from its upper left
    float width = 0, height = 0;                     // units
    float left = 0, top = 0, right = 0, bottom = 0;  // units: margins that do not stretch
};

// All open bundles at once. Built-in resources are asked first, then the others in the order of opening.
// "match3_full:Square" asks that bundle alone: in this form a picture, template or sound can be had from one
// of two bundles that use the same name.
namespace Assets {

void OpenBuiltIn(const Files::Path& folder);  // at the start: "builtin", from this folder
Bundle BuiltIn();

// For authors, before any bundle opens: texts, templates and scenes come from `content`/<bundle>/ first, so
// that a change needs no packing. A bundle that was never packed opens with its folder alone. Empty: no
// longer.
void Overlay(const Files::Path& content);

std::optional<std::string> Read(Bundle::Kind kind, std::string_view path);
std::unique_ptr<Archive::Stream> Follow(Bundle::Kind kind, std::string_view path);
bool Has(Bundle::Kind kind, std::string_view path);
std::optional<PicturePlace> Find(std::string_view picture);
std::vector<Bundle> Open();  // the open ones, in order

// Grows whenever a bundle opens or closes: whoever remembers an answer asks again when it has changed.
uint64_t Revision();

}  // namespace Assets
