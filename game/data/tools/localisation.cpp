#include "game/data/tools/localisation.h"

#include "engine/assets/terms.h"
#include "engine/base/text.h"
#include "game/data/services.h"

namespace GameCoreData {

void LoadLocalisation(Bundle bundle) {
    static bool loaded = false;
    if (loaded) return;
    if (!bundle) {
        for (const Bundle open : Assets::Open()) {
            if (open.Name() == "xml_loc") bundle = open;
        }
    }
    for (const std::string& table : bundle ? bundle.Names(Bundle::Kind::Text) : std::vector<std::string>()) {
        loaded |= Terms::Add(bundle.Read(Bundle::Kind::Text, table).value_or(""), table);
    }
    DbgLog(Text::Cat("LoadLocalisation: ", Terms::Count(), " terms"));
}

}  // namespace GameCoreData
