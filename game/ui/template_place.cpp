#include "game/ui/template_place.h"

#include "engine/base/log.h"
#include "game/flow/media/assets.h"

namespace {
const auto described = Describe<TemplatePlace>("TemplatePlace").Field("path", &TemplatePlace::path);
}  // namespace

void TemplatePlace::Awake() {
    if (!BundleAssetManager::LoadGameObject(path, object)) {
        Log::Error(object.Path(), ": there is no template \"", path, "\"");
    }
}
