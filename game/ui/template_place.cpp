#include "game/ui/template_place.h"

#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "game/flow/media/assets.h"

namespace {
const auto described = Describe<TemplatePlace>("TemplatePlace").Field("path", &TemplatePlace::path);
}  // namespace

void TemplatePlace::Awake() {
    place_ = static_cast<int>(object.Children().size());
    Build();
    if (!is_there_) Log::Warning(object.Path(), ": there is no template \"", path, "\" yet");
}

void TemplatePlace::Update() {
    if (is_there_ || revision_ == Assets::Revision()) return;
    Build();
}

void TemplatePlace::Build() {
    revision_ = Assets::Revision();
    const Object built = BundleAssetManager::LoadGameObject(path, object);
    is_there_ = static_cast<bool>(built);
    built.SetIndex(place_);
}
