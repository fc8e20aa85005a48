// What the arrow points at for each kind of quest: a location, a character or a button.
#include "engine/base/lookup.h"
#include "engine/base/random.h"
#include "game/data/ids/film_ids.h"
#include "game/data/ids/hunt_ids.h"
#include "game/data/ids/item_ids.h"
#include "game/data/ids/place_ids.h"
#include "game/data/ids/task_kinds.h"
#include "game/data/ids/trigger_ids.h"
#include "game/data/items/collections.h"
#include "game/data/items/inventory.h"
#include "game/data/places/half_of_day.h"
#include "game/data/places/passes.h"
#include "game/data/player/map_progress.h"
#include "game/data/story/encounters.h"
#include "game/data/story/triggers.h"
#include "game/map/encounters/encounters.h"
#include "game/map/hud/task_panel.h"
#include "game/map/launcher.h"
#include "game/map/levels/puzzle_hosts.h"
#include "game/map/map_zoom.h"
#include "game/map/quests/arrows.h"
#include "game/map/quests/tutorial.h"

using namespace GameCoreData;

namespace {

constexpr int kBreaches[] = {TaskID::kFirstBreaches, TaskID::kDailyBreaches},
              kBoosters[] = {TaskID::kKnowsBoosters, TaskID::kChooseBooster, TaskID::kUseBooster};
struct AfterScript {
    int task_id, trigger;
};
constexpr AfterScript kAfterScripts[] = {{TaskID::kSecondDig, TriggerID::kSecondDigLesson},
                                         {TaskID::kFirstDig, TriggerID::kDigLesson}};
// Search modes by their regime code, with the end of their term.
struct SearchMode {
    int mode;
    const char* term;
};
constexpr SearchMode kModes[] = {{2, "SILHUETTE"},   {3, "PAIRS"},          {4, "REVERSE"},
                                 {5, "NIGHT"},       {6, "ABRACADABRA"},    {7, "PAST"},
                                 {8, "MIRROR"},      {10, "CrazyTimer"},    {11, "LetterDisappearance"},
                                 {12, "UpsideDown"}, {13, "Hallucinations"}};
constexpr int kHomes[] = {7, 8, 11, 12, 14, 9};  // locations
constexpr int kReady = 1, kOpen = 2;

int FindLocation(int item_id, int seed) {
    return GetLocIDForItem(item_id, map_progress.LocationOpened, false, seed);
}

// The quest's first unfinished step. A quest without steps is its own step.
const t_restaskitem* NextStep(int task_id) {
    const t_restaskitem* task = TaskGetByID(task_id);
    if (!task) return nullptr;
    for (const int step : task->SubQuest.empty() ? std::vector<int>{task_id} : task->SubQuest) {
        if (!TaskIsAccomplished(step) && TaskGetByID(step)) return TaskGetByID(step);
    }
    return nullptr;
}

// The location of the item that the quest needs, or of the first missing one with a location. None when the
// player has all of several items.
std::optional<int> PlaceOfMissing(const t_restaskitem& task) {
    if (task.ItemFind.size() == 1) return FindLocation(task.trigger_finish_item, task.ID);
    std::optional<int> place;
    for (const t_invitem& item : task.ItemFind) {
        if (InvCheck(item.id, item.count)) continue;
        place = FindLocation(item.id, task.ID);
        if (place > 0) break;
    }
    return place;
}

}  // namespace

MapArrows::Way MapArrows::TaskShowArrow(int task_id) {
    map.task_panel.ArrowHide();
    const Way way = ShowWayTo(task_id, true);
    if (way == Way::Nowhere) SayWhyNowhere(task_id);
    return way;
}

// The item only drops in a search mode that no open location has at the moment, or can't be found at all.
void MapArrows::SayWhyNowhere(int task_id) {
    const t_restaskitem* step = NextStep(task_id);
    const int item_id = step ? step->trigger_finish_item : 0,
              mode = item_id >= 1 ? GetGameModeForItem(item_id) : 0;
    const bool is_absent = mode >= 1 && !HOGameModeIsOnMap(mode, map_progress.LocationOpened);
    if (!is_absent) SayNowhere();
    else if (const SearchMode* absent = Lookup(kModes, &SearchMode::mode, mode))
        Say(Text::Cat("GAMEMODE_ABSENT_", absent->term));
}

bool MapArrows::ShowFixedWay(int task_id) {
    if (const AfterScript* script = Lookup(kAfterScripts, &AfterScript::task_id, task_id))
        return !TriggerGet(script->trigger);
    if (const FirstPlay* play = FirstPlayOf(task_id)) {
        if (play->night == NightMode) MapArrowLocShowDelayed(play->location_id);
        else MapArrowNightShowDelayed();
        return true;
    }
    if (task_id == TaskID::kEatSomething) {
        int food = ItemID::kFirstFood;
        while (food <= ItemID::kLastFood && InvGetCount(food) == 0) food++;
        if (food <= ItemID::kLastFood) MapArrowInventoryShowDelayed(food);
        else MapArrowShopShowDelayed(ItemID::kFirstFood);
        return true;
    }
    if (Contains(kBoosters, task_id)) {
        std::vector<int> places;
        for (int place = 1; place < std::ssize(map_progress.LocationOpened); place++) {
            if (place != PlaceID::kMatch3 && map_progress.StateOf(place) == kOpen &&
                HOPassGetAnomalyType(place) == HOAnomalyType::None)
                places.push_back(place);
        }
        if (places.empty()) SayNowhere();
        else MapArrowLocShowDelayed(Random::Any(places));
        return true;
    }
    const auto& breaches = map_progress.BreachList;
    const bool mends_ground = Contains(kBreaches, task_id) && (NightMode || !breaches.empty());
    if (!mends_ground && task_id != TaskID::kFindCoins && task_id != TaskID::kToDaylight) return false;
    if (NightMode) MapArrowNightShowDelayed();
    else if (task_id == TaskID::kFindCoins) MapArrowHuntKind(0);
    else if (mends_ground) {
        const t_breach_kind_data& breach = breaches[static_cast<size_t>(++last_breach_) % breaches.size()];
        MapArrowShowDelayed(Text::Cat("BREACHES/PLACE", breach.place_id + 1));
    }
    return true;
}

MapArrows::Way MapArrows::ShowWayTo(int task_id, bool may_redirect) {
    if (ShowFixedWay(task_id)) return Way::OnMap;
    const t_restaskitem* step = NextStep(task_id);
    if (!step) return Way::OnMap;
    if (Contains(TaskID::kBringBadges, step->ID)) {
        for (const int home : kHomes) {
            if (map_progress.StateOf(home) != kReady) continue;
            MapArrowLocShowDelayed(home);
            break;
        }
        return Way::OnMap;
    }
    if (step->finish_hunt_kind >= 0) {
        const t_reshuntitem* hunt = HuntGet(step->finish_hunt_kind);
        if (hunt && hunt->is_night != NightMode) MapArrowNightShowDelayed();
        else MapArrowHuntKind(step->finish_hunt_kind);
        return Way::OnMap;
    }
    if (step->finish_poison_kind >= 1) {
        const int place = map.poisons.GetLocIDbyPoisonID(step->finish_poison_kind);
        if (NightMode) MapArrowNightShowDelayed();
        else if (place > 0) MapArrowLocShowDelayed(place);
        else Say("NOITEM_ANOMALY");
        return Way::OnMap;
    }
    if (step->finish_minigame_kind >= 1) {
        const PuzzleHost* host = PuzzleHost::OfTask(step->finish_minigame_kind);
        if (NightMode) MapArrowNightShowDelayed();
        else if (host)
            MapArrowShowDelayed(Text::Cat("TRAILER_ATTACH/TRAILER", host->trailer_id, "/container"));
        return Way::OnMap;
    }
    return ShowWayToItem(*step, task_id, may_redirect);
}

MapArrows::Way MapArrows::ShowWayToItem(const t_restaskitem& step, int task_id, bool may_redirect) {
    const int item_id = step.trigger_finish_item;
    if (item_id == ItemID::kBadge && may_redirect) {
        // The factions pay them: the first of their quests that can go on now.
        std::vector<int> others = lstTask;
        std::erase_if(others, [](int id) { return TaskGetFactionID(id) <= 0; });
        if (!others.empty()) {
            const auto open =
                std::ranges::find_if(others, [this](int id) { return ShowWayTo(id, false) != Way::Nowhere; });
            const int other = open != others.end() ? *open : others.front();
            if (open == others.end()) SayWhyNowhere(other);
            map.task_panel.HudTaskSetActiveID(other);
            return Way::OtherQuest;
        }
    }
    int collection = item_id >= 1 ? GetCollectionIDForItem(item_id) : 0, place = 0;
    if (item_id >= 1 && !IsNow(step.daynight)) {
        if (collection == 0) {
            MapArrowNightShowDelayed();
            return Way::OnMap;
        }
        MapArrowCollectionShowDelayed(collection, task_id);
        return Way::Album;
    }
    if (item_id >= 1) {
        place = PlaceOfMissing(step).value_or(0);
        if (step.ItemFind.size() != 1) collection = 0;
    }
    if (place == 0) place = step.ho_zone_id;
    if (place == 0 && item_id < 1) place = FindLocation(step.icon_id, step.ID);  // the step icon's item
    if (place != 0) {
        AskForItem(place);
        return Way::OnMap;
    }
    if (collection > 0) {
        MapArrowCollectionShowDelayed(collection, task_id);
        return Way::Album;
    }
    return TaskIsActive(task_id) ? Way::Nowhere : Way::OnMap;  // the player hasn't got this quest yet
}

void MapArrows::MapArrowHuntKind(int hunt_kind) {
    const auto film = [](int id) { return Text::Cat("TRAILER_ATTACH/TRAILER", id, "/container"); };
    if (hunt_kind == HuntID::kNibble) {
        for (const int id : FilmID::kCreatures) {
            if (map.object.Child(film(id)).IsActive()) return MapArrowShowDelayed(film(id));
        }
        return Say("NOITEM_MONSTER");
    }
    if (HuntID::IsNeighbour(hunt_kind)) return MapArrowShowDelayed(film(FilmID::OfNeighbour(hunt_kind)));
    if (map.hunts.HuntIsActiveOnMap(hunt_kind)) {
        const std::string path = map.hunts.GetPlace(hunt_kind).Path();
        return MapArrowShowDelayed(path.substr(path.find("MAP/") + 4));
    }
    if (hunt_kind == HuntID::kRavens && InvGetCount(ItemID::kRavenCall) > 0)
        return MapArrowInventoryShowDelayed(ItemID::kRavenCall);
    constexpr std::string_view kMissing[] = {"NOITEM_TREASURE_GOLD", "NOITEM_CROWS",
                                             "NOITEM_TREASURE_BARRELS"};
    if (hunt_kind >= 0 && hunt_kind < std::ssize(kMissing)) Say(kMissing[hunt_kind]);
}

void MapArrows::PointArrowAtNextHO() {
    int place = 0, keepsake = 0;
    for (const int task_id : lstTask) {
        const t_restaskitem* task = TaskGetByID(task_id);
        if (!task || task->trigger_finish_item < 1 || !task->is_scenery) continue;
        place = PlaceOfMissing(*task).value_or(place);
        if (place > 0) break;
        if (keepsake == 0 && GetCollectionIDForItem(task->trigger_finish_item) > 0) keepsake = task_id;
    }
    AskForItem(place);
    // A keepsake is made in the album, and its quest leads there.
    if (place == 0 && keepsake > 0) map.task_panel.TaskListShowArrowByTaskID(keepsake);
}
