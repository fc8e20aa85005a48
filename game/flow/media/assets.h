// Loading content by its path, such as "ItemBig/inventory_2" or "WndPrefabs/WndTask". Built-in resources are
// asked first; else the path's folder says which bundles have it. What nobody has is an answer, not an error.
// (Texts are loaded by GameCoreData::LoadTextObject of data/asks.h; sounds need no more than their names, see
// engine/sound/sound.h.)
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/draw/picture.h"
#include "engine/template/scenes.h"

namespace BundleAssetManager {

// A copy of a template under `parent`.
Object LoadGameObject(std::string_view go_name, Object parent, std::string_view name = {});
Picture LoadSprite(std::string_view sprite_name);  // a transparent one when it is missing

std::optional<SceneLoad> LoadScene(std::string_view level_name);  // over the running ones
bool IfLevelLoaded(std::string_view level_name);                  // "HO7": its bundle is on the device

}  // namespace BundleAssetManager
