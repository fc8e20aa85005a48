// A bundle is a package of content on disk: a zip archive that the packer made, or the author's plain folder.
// Whatever lies in it is found by its last path component, without regard to case and without its extension:
// "BundleXMLShort/Tasks/tasks_data" and "TASKS_DATA" are the same asset.
//
// `Bundle` is a handle. Closing a bundle takes everything away that came from it: pictures turn transparent,
// sounds fall silent. A missing asset is an answer, not an error.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/files.h"

class Bundle {
public:
    // What can be in a bundle. Names are unique within a kind.
    enum class Kind { Text, Template, Scene, Sound, Picture, Data };

    Bundle() = default;
    static Bundle Open(const Files::Path& file);         // empty, with a line in the log, when it can't be read
    void Close();

    explicit operator bool() const;                      // open
    friend bool operator==(Bundle, Bundle) = default;

    std::string Name() const;                            // the file's name without its extension
    bool Has(std::string_view asset) const;
    std::vector<std::string> Names() const;              // of all assets, in alphabetical order
    std::vector<std::string> Names(Kind kind) const;
    std::optional<std::string> Read(Kind kind, std::string_view asset) const;  // its bytes

private:
    uint32_t id_ = 0;
};

// All open bundles at once. Built-in resources are asked first, then the others in the order of opening.
namespace Assets {

void OpenBuiltIn(const Files::Path& folder);             // at the start; the bundles that ship with the program
Bundle BuiltIn();

std::optional<std::string> Read(Bundle::Kind kind, std::string_view path);
bool Has(Bundle::Kind kind, std::string_view path);
std::vector<Bundle> Open();                              // the open ones, in order

// Grows whenever a bundle opens or closes: whoever remembers an answer asks again when it has changed.
uint64_t Revision();

}  // namespace Assets
