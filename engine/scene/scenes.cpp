#include "engine/scene/scenes.h"

#include <algorithm>
#include <map>

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/scene/world.h"
#include "engine/template/templates.h"

namespace {

struct Loading {
    std::string name;
    bool replaces;
    uint64_t since;                            // the frame in which it was asked for
    bool done = false, failed = false;
};
std::map<uint64_t, Loading> loads;
std::vector<std::string> loaded;
std::vector<Object> kept;

Node* RootOf(Object object) {
    Node* node = Node::Of(object);
    while (node && node->parent) node = node->parent;
    return node;
}

bool IsKept(Object root) { return std::find(kept.begin(), kept.end(), root) != kept.end(); }

// Also what code made without a scene. All of it is gone before the new scene wakes, which may use the same names.
void DestroyAll() {
    for (Node* root : std::vector(World::Roots())) {
        if (!IsKept(root->Handle())) root->Handle().DestroyNow();
    }
    loaded.clear();
}

void Finish(Loading& load) {
    if (load.replaces) DestroyAll();
    bool found = false;
    for (const Object root : Templates::BuildScene(load.name, found)) Scenes::Move(root, load.name);
    load.done = true;
    load.failed = !found;
    if (!found) return Log::Error("there is no scene \"", load.name, "\"");
    loaded.push_back(load.name);
    World::Tell([&](Component& component) { component.OnSceneLoaded(load.name); });
}

}  // namespace

bool SceneLoad::Done() const { return id_ && loads.at(id_).done; }
bool SceneLoad::Failed() const { return id_ && loads.at(id_).failed; }
float SceneLoad::Progress() const { return Done() ? 1 : 0; }

class SceneLoader {
public:
    static SceneLoad Begin(std::string_view name, bool replaces) {
        SceneLoad load;
        load.id_ = loads.size() + 1;
        loads.emplace(load.id_, Loading{std::string(name), replaces, Time::FrameNumber()});
        return load;
    }
};

namespace Scenes {

SceneLoad Load(std::string_view name) { return SceneLoader::Begin(name, false); }
SceneLoad Replace(std::string_view name) { return SceneLoader::Begin(name, true); }
void Unload(std::string_view name) {
    for (const Object root : Roots(name)) {
        if (!IsKept(root)) root.Destroy();
    }
    std::erase_if(loaded, [name](const std::string& other) { return Text::SameNoCase(name, other); });
}

bool IsLoaded(std::string_view name) {
    const auto same = [name](const std::string& other) { return Text::SameNoCase(name, other); };
    return std::any_of(loaded.begin(), loaded.end(), same);
}
std::vector<std::string> Loaded() { return loaded; }

std::vector<Object> Roots(std::string_view scene) {
    std::vector<Object> roots;
    for (Node* root : World::Roots()) {
        if (Text::SameNoCase(root->scene, scene)) roots.push_back(root->Handle());
    }
    return roots;
}

const std::string& Of(Object object) {
    static const std::string none;
    const Node* root = RootOf(object);
    return root ? root->scene : none;
}

void Move(Object root, std::string_view scene) {
    if (Node* node = Node::Of(root)) node->scene = scene;
}
void Keep(Object root) { kept.push_back(root); }

void BeginFrame() {
    for (auto& [id, load] : loads) {
        if (!load.done && load.since < Time::FrameNumber()) Finish(load);
    }
}

}  // namespace Scenes
