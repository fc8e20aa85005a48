#include "game/map/levels/level.h"

#include "game/data/asks.h"
#include "game/map/application.h"

namespace {

constexpr const char* kSearch = "HO_HUD";
constexpr const char* kBoard = "M3_HUD";
constexpr float kScreenComes = 0.5f;  // seconds

int IdOf(const char* hud) {
    const Ref<Level> level = Object::Find(hud).Get<Level>();
    return level ? level->ID() : 0;
}

}  // namespace

// The level itself waits for the loading screen, because the calling window may be destroyed by then.
void Level::Launch(std::string_view level_name, const std::vector<int>& boosters) {
    BtnPreLoad(level_name);
    Run(LoadBehindScreen(std::string(level_name), boosters));
}
Routine Level::LoadBehindScreen(std::string level_name, std::vector<int> boosters) {
    co_await seconds(kScreenComes);
    BtnLoad(level_name, boosters);
}

std::vector<Ref<Level>> Levels::All() {
    std::vector<Ref<Level>> levels;
    for (const char* hud :
         {kSearch, kBoard, "MGUntie_HUD", "MGMatchPairs_HUD", "MGFishing_HUD", "MGTie_HUD"}) {
        if (const Ref<Level> level = Object::Find(hud).Get<Level>()) levels.push_back(level);
    }
    return levels;
}

Ref<Level> Levels::Running() {
    for (const Ref<Level>& level : All()) {
        if (level->IsInLevel()) return level;
    }
    return {};
}

int GameCoreData::HOLevelID() { return IdOf(kSearch); }
int GameCoreData::M3LevelID() { return IdOf(kBoard); }

void AppPauseRequest() {
    if (const Ref<Level> level = Levels::Running()) level->AppPauseRequest();
}
