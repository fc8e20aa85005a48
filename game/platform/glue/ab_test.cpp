#include "game/platform/glue/ab_test.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "engine/base/text.h"
#include "game/data/player/player.h"
#include "game/data/player/settings.h"
#include "game/data/services.h"
#include "game/data/tools/packed_xml.h"
#include "game/platform/bindings/reports.h"
#include "game/platform/bindings/service.h"

using namespace GameCoreData;

namespace {

struct ABTest {
    std::string_view version;
    std::array<std::string_view, 4> names;  // by group; 0: for unknown groups
};
constexpr ABTest kTests[] = {{"1.2.100",
                              {"none", "2021_06_Scene_Difficulty_A_Base", "2021_06_Scene_Difficulty_B_Normal",
                               "2021_06_Scene_Difficulty_C_Hard"}},
                             {"1.4.300",
                              {"none", "2021_09_Retention_A_Base", "2021_09_Retention_B_Fractions_Meta",
                               "2021_09_Retention_C_Scenes_Core"}}};

// The saved group is only valid for the version that assigned it. Unreadable progress has no group.
void ReadProgress(std::string_view code_version) {
    pugi::xml_document document;
    if (!ReadPackedXml("progress.save", document)) return;
    const pugi::xml_node data = document.child("Data");
    const char* const version =
        data.child("GAME_FULL_VERSION").attribute("Value").as_string(kFirstFullVersion.data());
    if (IfFirstVersionNewer(code_version, version)) bCheatABEnabled = false;
    if (const pugi::xml_node group = data.child("ab_group")) {
        const bool counts = group.attribute("Version").value() == code_version;
        ab_stopped = counts && group.attribute("Stopped").as_int() != 0;
        ab_group = counts ? group.attribute("Value").as_uint() : 0;
    }
    if (ab_stopped) bCheatABEnabled = false;
}

}  // namespace

void InitAndReportABGroup(std::string_view code_version) {
    const auto test = std::ranges::find(kTests, code_version, &ABTest::version);
    const bool has_test = test != std::end(kTests);
    if (has_test) bCheatABEnabled = true;
    if (bCheatABEnabled) ReadProgress(code_version);
    if (!bCheatABEnabled) return zevro::report_ab_test("", 0);
    if (!has_test) return;
    if (ab_group == 0) ab_group = zevro::GetDistributionGroup({30, 35, 35});
    DbgLog(Text::Cat("ab_group = ", ab_group));
    zevro::report_ab_test(test->names[ab_group < test->names.size() ? ab_group : 0], ab_group);
}
