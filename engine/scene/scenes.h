// Scenes: branches that come and go as a whole. A scene loads over the running ones, during at least one further
// frame; OnSceneLoaded tells every component when it stands.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/life.h"
#include "engine/scene/object.h"

// A load that was started.
class SceneLoad {
public:
    bool Done() const;                         // also when it failed
    bool Failed() const;
    float Progress() const;                    // 0 to 1
private:
    friend class SceneLoader;
    uint64_t id_ = 0;
};

namespace Scenes {

SceneLoad Load(std::string_view name);         // over the others
SceneLoad Replace(std::string_view name);      // all other roots go first, but those that are kept
void Unload(std::string_view name);
bool IsLoaded(std::string_view name);
std::vector<std::string> Loaded();
std::vector<Object> Roots(std::string_view scene);
const std::string& Of(Object object);          // the scene that it belongs to
void Move(Object root, std::string_view scene);
void Keep(Object root);                        // it survives Replace

void BeginFrame();                             // goes on with what is loading

}  // namespace Scenes
