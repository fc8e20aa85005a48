#include "game/data/content.h"

#include "engine/assets/terms.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "game/data/device.h"
#include "game/data/services.h"

namespace GameCoreData {

namespace {

Files::Path Shipped(const std::string& bundle_name) {
    return Device::Current().program_folder / "bundles" / (bundle_name + ".zip");
}

}  // namespace

Bundle AssetBundleLoadFromFile(const Files::Path& file, const std::string& bundle_name) {
    std::error_code ignored;
    if (std::filesystem::exists(file, ignored)) {
        if (const Bundle bundle = Bundle::Open(file, bundle_name)) return bundle;
    }
    const PerformanceType type = PerformanceTypeGet();
    const char* variant = type == PerformanceType::LOW      ? "low_"
                          : type == PerformanceType::MEDIUM ? "medium_"
                                                            : "high_";
    return Bundle::Open(Shipped(variant + bundle_name), bundle_name);
}

Bundle AssetBundleLoadFromStreaming(const std::string& bundle_name) {
    return AssetBundleLoadFromFile(Shipped(bundle_name), bundle_name);
}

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
