#include "game/data/tools/packed_xml.h"

#include "game/data/player/device.h"

namespace GameCoreData {

namespace {

constexpr size_t kLongestText = 16 << 20;  // some hundred times more than a large progress needs

// Receives the text that pugixml writes.
struct TextWriter : pugi::xml_writer {
    std::string text;
    void write(const void* data, size_t size) override { text.append(static_cast<const char*>(data), size); }
};

}  // namespace

std::string XmlText(const pugi::xml_document& document) {
    TextWriter writer;
    document.save(writer, "", pugi::format_raw | pugi::format_no_declaration);
    return std::move(writer.text);
}

std::string PackXml(const pugi::xml_document& document) { return Files::Pack(XmlText(document)); }

bool ParseXml(std::string_view text, pugi::xml_document& document) {
    return document.load_buffer(text.data(), text.size()) && document.child("Data");
}

bool UnpackXml(std::string_view packed, pugi::xml_document& document) {
    const auto text = Files::Unpack(packed, kLongestText);
    return text && ParseXml(*text, document);
}

bool WritePackedXml(const char* name, const pugi::xml_document& document) {
    return Files::Write(DirectorySaveGet() / name, PackXml(document));
}

bool ReadPackedXml(const char* name, pugi::xml_document& document) {
    return Files::Read(DirectorySaveGet() / name,
                       [&](std::string_view packed) { return UnpackXml(packed, document); })
        .has_value();
}

}  // namespace GameCoreData
