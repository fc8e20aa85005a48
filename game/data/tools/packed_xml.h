// XML files that the game writes. Their root is "Data"; all but the rating are compressed with zlib.
#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "engine/base/files.h"

namespace GameCoreData {

std::string XmlText(const pugi::xml_document& document);
std::string PackXml(const pugi::xml_document& document);

// False unless the text is a complete document with this root.
bool ParseXml(std::string_view text, pugi::xml_document& document);
bool UnpackXml(std::string_view packed, pugi::xml_document& document);

// Files in the save folder. If a file is damaged, its previous version is read; if that is damaged too, it
// counts as missing.
[[nodiscard]] bool WritePackedXml(const char* name, const pugi::xml_document& document);
bool ReadPackedXml(const char* name, pugi::xml_document& document);

}  // namespace GameCoreData
