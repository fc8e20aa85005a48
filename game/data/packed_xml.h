// The XML files that the game writes for itself: rooted at "Data" and, all but the rating, packed by zlib.
#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "engine/base/files.h"

namespace GameCoreData {

std::string XmlText(const pugi::xml_document& document);
std::string PackXml(const pugi::xml_document& document);

// False for anything but a whole document of this form.
bool ParseXml(std::string_view text, pugi::xml_document& document);
bool UnpackXml(std::string_view packed, pugi::xml_document& document);

// In the save folder. A damaged file counts as absent once its previous content is no better.
[[nodiscard]] bool WritePackedXml(const char* name, const pugi::xml_document& document);
bool ReadPackedXml(const char* name, pugi::xml_document& document);

}  // namespace GameCoreData
