#include "tools/pack/xml.h"

#include <algorithm>
#include <sstream>

#include "tools/pack/cache.h"

std::string ToText(const pugi::xml_document& document) {
    std::ostringstream text;
    document.save(text, "", pugi::format_raw | pugi::format_no_declaration);
    return std::move(text).str();
}

XmlFile::XmlFile(std::filesystem::path file) : file_(std::move(file)), content_(ReadFile(file_)) {
    const auto result =
        document_.load_buffer(content_.data(), content_.size(), pugi::parse_default, pugi::encoding_utf8);
    if (result) return;
    Report::Error(At(result.offset), result.description());
    document_.reset();
}

Place XmlFile::At(ptrdiff_t offset) const {
    const auto end =
        content_.begin() + std::clamp<ptrdiff_t>(offset, 0, static_cast<ptrdiff_t>(content_.size()));
    return {file_, 1 + static_cast<int>(std::count(content_.begin(), end, '\n'))};
}
