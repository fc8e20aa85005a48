#include "game/data/player/versions.h"

#include "engine/base/text.h"
#include "game/data/tools/packed_xml.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

std::string_view GetCodeVersion() { return GameVersion::CODE; }

bool IfCodeVersionNewer(std::string_view version) { return IfFirstVersionNewer(GameVersion::CODE, version); }
bool IfCodeVersionOlder(std::string_view version) { return IfFirstVersionOlder(GameVersion::CODE, version); }
bool IfCodeVersionSameOrOlder(std::string_view version) { return !IfCodeVersionNewer(version); }
bool IfCodeVersionSameOrNewer(std::string_view version) { return !IfCodeVersionOlder(version); }

bool IfFirstVersionNewer(std::string_view first, std::string_view second) {
    return Text::CompareNoCase(first, second) > 0;
}
bool IfFirstVersionOlder(std::string_view first, std::string_view second) {
    return Text::CompareNoCase(first, second) < 0;
}
bool IfFirstVersionSameOrNewer(std::string_view first, std::string_view second) {
    return !IfFirstVersionOlder(first, second);
}
bool IfFirstVersionSameOrOlder(std::string_view first, std::string_view second) {
    return !IfFirstVersionNewer(first, second);
}

void LoadXmlVersionData() {
    Table("BundleXMLShort/Version/version_data").Each("Balance", [](Element row) {
        BalanceVersion = NeedInt(row, "Version");
    });
}

int BalanceVersionGet() {
    LoadXmlVersionData();
    return BalanceVersion;
}

std::string GetSaveFullVersion(std::string_view save_file_data) {
    pugi::xml_document document;
    if (!UnpackXml(save_file_data, document)) return {};
    const pugi::xml_node element = document.child("Data").child("GAME_FULL_VERSION");
    return element ? element.attribute("Value").value() : std::string(kFirstFullVersion);
}

}  // namespace GameCoreData
