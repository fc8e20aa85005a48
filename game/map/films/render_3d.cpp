#include "game/map/films/render_3d.h"

#include "engine/base/lookup.h"
#include "engine/base/text.h"
#include "game/flow/media/assets.h"

namespace {
const auto described = Describe<Render3D>("Render3D");
}  // namespace

std::string TrailerName(int trailer_id) {
    std::string number = Text::Cat(trailer_id);
    if (number.size() < 3) number.insert(0, 3 - number.size(), '0');
    return "TRAILER" + number;
}

Object Render3D::TrailerLoad(int trailer_id) {
    const auto [entry, is_new] = Trailer3DbyID.try_emplace(trailer_id);
    if (!is_new) return entry->second;
    const std::string name = TrailerName(trailer_id);
    entry->second = object.Child(name);
    if (!entry->second)
        entry->second = BundleAssetManager::LoadGameObject("Trailer/3D/" + name, object, name);
    return entry->second;
}

Object Render3D::TrailerFetch(int trailer_id) const {
    const Object* part = Lookup(Trailer3DbyID, trailer_id);
    return part ? *part : Object();
}

void Render3D::TrailerClear(int trailer_id) {
    TrailerFetch(trailer_id).Destroy();
    Trailer3DbyID.erase(trailer_id);
}
