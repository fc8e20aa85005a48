#include "engine/base/lookup.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "game/data/encounters.h"
#include "game/data/passes.h"
#include "game/data/tasks.h"
#include "game/map/encounters.h"
#include "game/map/map_zoom.h"
#include "game/map/registry.h"
#include "game/map/tasks.h"
#include "game/save/progress.h"

using namespace GameCoreData;

namespace {

constexpr int kPlaces = 34, kMatch3 = 4;  // locations; boards never fall ill
constexpr int kKnowsIllness = 110008001;  // task
constexpr int kFirstPlaces = 4, kWinsBetween = 20;
constexpr float kReveal = 0.1f;
constexpr const char* kSigns[] = {"P_PoisonSmoke", "P_Zone_Fire",  "P_Zone_Cold",
                                  "P_Zone_Zap",    "P_Zone_Ghost", "P_Zone_Black"};

auto& Ill() { return map_progress.PoisonOnMap.PoisonedKindByLocID; }

// The scene names it; the rules live in the map.
class MapPoison : public Component {};
const auto described = Describe<MapPoison>("MapPoison");

}  // namespace

void MapPoisons::ShowSign(int location_id, int kind, bool shown) const {
    if (kind < 1 || kind > static_cast<int>(std::size(kSigns))) return;
    const std::string place = Text::Cat("LOC_POISON/HOZONE_HO", location_id, '/', kSigns[kind - 1]);
    map.object.Child(place).SetActive(shown);
}

void MapPoisons::TrailerStart() {
    for (int place = 1; place <= kPlaces; place++) {
        for (int kind = 1; kind <= static_cast<int>(std::size(kSigns)); kind++) ShowSign(place, kind, false);
    }
}

void MapPoisons::UpdateWidgets() {
    TrailerStart();
    if (NightMode) return;
    for (const auto& [place, kind] : Ill()) ShowSign(place, kind, true);
}

int MapPoisons::GetCount() const { return static_cast<int>(Ill().size()); }
int MapPoisons::GetMaxCount() const { return std::clamp(map.tasks.LocationOpenedGetCount() / 3, 1, 5); }
bool MapPoisons::IsLocked(int location_id) const { return Ill().contains(location_id); }
int MapPoisons::GetLockKind(int location_id) const {
    const int* kind = Lookup(Ill(), location_id);
    return kind ? *kind : 0;
}
int MapPoisons::GetLocIDbyPoisonID(int kind) const {
    const auto found = std::ranges::find_if(Ill(), [=](const auto& one) { return one.second == kind; });
    return found == Ill().end() ? 0 : found->first;
}
int MapPoisons::GetAnyLockedHO() const { return Ill().empty() ? 0 : Ill().begin()->first; }

void MapPoisons::NewHOPassed() {
    auto& state = map_progress.PoisonOnMap;
    if (map.tasks.LocationOpenedGetCount() < kFirstPlaces || !TaskIsAccomplished(kKnowsIllness)) return;
    if (++state.ho_counter < kWinsBetween || GetCount() >= GetMaxCount() || NightMode) return;
    state.ho_counter = 0;
    state.scheduled_lock = true;
    Progress::Save();
}

void MapPoisons::Step() {
    auto& state = map_progress.PoisonOnMap;
    if (state.anime_time > 0 && (state.anime_time -= Time::Frame()) <= 0) {
        state.anime_time = 0;
        if (!NightMode) ShowSign(state.anime_loc_id, state.anime_mode_id, true);
    }
    if (!state.scheduled_lock || !map.registry.CanNewWindowBeOpened(CNWBO_ALL)) return;
    state.scheduled_lock = false;
    LockRandom();
    Progress::Save();
}

// Some open place that is well. An illness that a quest is waiting for comes first.
void MapPoisons::LockRandom() {
    std::vector<int> places, kinds;
    for (int place = 1; place <= kPlaces; place++) {
        const bool is_open = map_progress.LocationOpened[static_cast<size_t>(place)] > 1;
        if (is_open && place != kMatch3 && !IsLocked(place)) places.push_back(place);
    }
    for (const int id : lstTask) {
        const t_restaskitem* task = TaskGetByID(id);
        if (task && PoisonGet(task->finish_poison_kind)) kinds.push_back(task->finish_poison_kind);
    }
    if (kinds.empty()) {
        for (const t_respoisonitem& one : PoisonGetList()) kinds.push_back(one.kind);
    }
    if (places.empty() || kinds.empty()) return;
    const auto any = [](const std::vector<int>& list) {
        return list[static_cast<size_t>(Random::Whole(0, static_cast<int>(list.size())))];
    };
    LockCheat(any(places), any(kinds));
}

int MapPoisons::LockCheat(int location_id, int kind) {
    auto& state = map_progress.PoisonOnMap;
    state.anime_mode_id = Ill().emplace(location_id, kind).first->second;
    state.anime_loc_id = location_id;
    state.anime_time = kReveal;
    return location_id;
}

void MapPoisons::UnLock(int location_id) {
    ShowSign(location_id, GetLockKind(location_id), false);
    Ill().erase(location_id);
}
