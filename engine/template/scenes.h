// Scenes: branches that come and go as a whole. A scene loads over the running ones, during at least one
// further frame, until the pictures that it shows at once are there; OnSceneLoaded tells every component when
// it stands.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"

// A load that was started.
class SceneLoad {
public:
    struct State;
    SceneLoad() = default;
    explicit SceneLoad(std::shared_ptr<const State> state) : state_(std::move(state)) {}

    bool Done() const;       // also when it failed
    bool Failed() const;     // nobody has the scene, or it was unloaded before it came
    float Progress() const;  // 0 to 1

private:
    std::shared_ptr<const State> state_;
};

namespace Scenes {

SceneLoad Load(std::string_view name);     // over the others
SceneLoad Replace(std::string_view name);  // all other roots go first, but those that are kept
void Unload(std::string_view name);        // also what is still on its way
bool IsLoaded(std::string_view name);
std::vector<std::string> Loaded();
std::vector<Object> Roots(std::string_view scene);
const std::string& Of(Object object);  // the scene that it belongs to, from its Awake on
void Move(Object root, std::string_view scene);
void Keep(Object root);  // it survives Replace

void BeginFrame();  // goes on with what is loading

}  // namespace Scenes
