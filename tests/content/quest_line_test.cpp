// Plays the whole story by the tables alone: a player who does what the quests ask, buys nothing but doors
// and candles, and finds what chance gives. Says where the story stops, and how fast it goes (run the test by
// hand).
#include <cstdio>
#include <map>
#include <set>
#include <vector>

#include "engine/base/random.h"
#include "tests/content/tables.h"

namespace {

constexpr int kEnergy = 1, kGold = 2, kExperience = 3, kCandles = 201;
constexpr int kOpening = 101001005;  // given by the opening script
constexpr int kHummingChest = 210042002, kChest = 1827;
constexpr double kMinutesAPlay = 2, kMinutesAnEnergy = 2;

class Player {
public:
    explicit Player(bool main_road_only) : main_road_only_(main_road_only) {
        for (const auto task : tasks_.child("Data").children("Task")) {
            rows_.push_back(task);
            task_.emplace(Number(task, "ID"), task);
        }
        for (const auto place : places_.child("Data").children("HO"))
            place_.emplace(Number(place, "ID"), place);
        for (const auto collection : collections_.child("Data").children()) {
            maker_.emplace(Number(collection, "ColAwardID"), collection);
        }
        Gain(start_.select_node("//ItemsAtStart").node());
        bag_[kEnergy] = MaxEnergy();
        Play(1, false);  // the opening is a search
        active_.push_back(kOpening);
    }

    // False when there is nothing left that the player could do.
    bool Step() {
        if (Settle()) return true;
        for (const int id : std::vector(active_)) {
            if (main_road_only_ && !task_[id].attribute("scenery") && !task_[id / 10].attribute("scenery"))
                continue;
            for (const int item : Missing(id)) {
                if (LookFor(item)) return true;
            }
        }
        if (!waits_for_door_) return false;
        ++idle_plays;
        Play(*open_.rbegin(), false);
        return true;
    }

    std::string Unfinished() const {
        std::string list;
        for (const auto& [id, task] : task_) {
            if (done_.contains(id) || !HasWayIn(id)) continue;
            list += std::to_string(id) + (IsActive(id) ? " can't be finished\n" : " is never given\n");
        }
        return list;
    }

    int plays = 0, idle_plays = 0;
    double minutes = 0, waited = 0;

private:
    // Gives, finishes, makes and opens what is possible without a search. True when something was.
    bool Settle() {
        waits_for_door_ = false;
        for (const auto row : rows_) {
            const int id = Number(row, "ID"), after = Number(row, "trigger_start_after_quest");
            const int level = Number(row, "trigger_start_level");
            if (IsActive(id) || done_.contains(id) || (!after && !level)) continue;
            if ((after && !done_.contains(after)) || Level() < level) continue;
            active_.push_back(id);
            for (const auto step : row.children("SubQuest")) active_.push_back(Number(step, "ID"));
            return true;
        }
        for (const int id : active_) {
            if (const int door = Number(task_[id], "trigger_finish_open_location"); door && Open(door))
                return true;
            if (!IsFinished(id)) continue;
            std::erase(active_, id);
            done_.insert(id);
            Gain(task_[id]);
            if (task_[id].attribute("scenery")) {
                std::printf(
                    "%10d  level %2d  %5ld gold  %3ld candles  %3d searches  %4.0f min played  %4.0f "
                    "waited\n",
                    id, Level(), bag_[kGold], bag_[kCandles], plays, minutes, waited);
            }
            return true;
        }
        return false;
    }

    bool IsFinished(int id) {
        const auto task = task_[id];
        for (const auto step : task.children("SubQuest")) {
            if (!done_.contains(Number(step, "ID"))) return false;
        }
        const int door = Number(task, "trigger_finish_open_location");
        return (!door || open_.contains(door)) && (IsForFriends(task) || Missing(id).empty());
    }

    static bool IsForFriends(pugi::xml_node task) { return Number(task, "ID") / 100 == 2100410; }

    // What the player has still to search for.
    std::vector<int> Missing(int id) {
        const auto task = task_[id];
        std::vector<int> missing;
        if (id == kHummingChest && !bag_[kChest]) missing.push_back(kChest);
        for (const auto find : task.children("ItemFind"))
            Need(Number(find, "ID"), Number(find, "count"), missing);
        for (const auto hunt : hunts_.child("Data").children("Hunt")) {
            if (Number(hunt, "Kind") != Number(task, "finish_hunt_kind", -1)) continue;
            for (const auto ask : hunt.children("ItemReq"))
                Need(Number(ask, "ID"), Number(ask, "count"), missing);
        }
        return missing;
    }

    void Need(int item, int count, std::vector<int>& missing) {
        if (bag_[item] >= count) return;
        const auto page = maker_[item];
        if (!page) return missing.push_back(item);
        const size_t before = missing.size();
        for (const auto part : page.children("ReqColItem")) {
            Need(Number(part, "item_id"), Number(part, "item_count"), missing);
        }
        for (const auto touch : page.children("ReqInvItem")) {
            Need(Number(touch, "item_id"), Number(touch, "item_count"), missing);
        }
        if (missing.size() > before) return;
        for (const auto touch : page.children("ReqInvItem"))
            bag_[Number(touch, "item_id")] -= Number(touch, "item_count");
        ++bag_[item];
    }

    bool Open(int door) {
        if (open_.contains(door)) return false;
        for (int piece = Number(place_[door].child("Activate"), "PartPresent");
             piece < Number(place_[door].child("Activate"), "PartCnt"); ++piece) {
            if (!bag_[8001 + 10 * door + piece]) return false;
        }
        const auto price = Row(unlock_, "Location", "ID", door),
                   params = Row(params_, "Location", "level_id", door);
        waits_for_door_ = true;
        if (Level() < Number(params, "level_unlock") || bag_[kGold] < Number(price, "unlock_gold"))
            return false;
        bag_[kGold] -= Number(price, "unlock_gold");
        return open_.insert(door).second;
    }

    bool LookFor(int item) {
        for (const int place : open_) {
            for (const bool night : {false, true}) {
                for (const auto drop : Drops(place)) {
                    if (Number(drop, "ID") == item && CanDrop(drop, night)) return Play(place, night), true;
                }
            }
        }
        return false;
    }

    std::vector<pugi::xml_node> Drops(int place) {
        std::vector<pugi::xml_node> drops;
        const auto pass = Row(place_[place], "Pass", "ID", Pass(place));
        for (const auto found : pass.select_nodes("FallItem/Item|../AllPass/Item"))
            drops.push_back(found.node());
        return drops;
    }

    bool CanDrop(pugi::xml_node drop, bool night) {
        const int quest = Number(drop, "req_quest"), after = Number(drop, "always_after_quest");
        const int side = Number(drop, "daynight"), item = Number(drop, "ID");
        if (once_.contains(item) || (side && side != 1 + night) || Level() < Number(drop, "after_exp_level"))
            return false;
        for (const int id : active_) {
            const int when = Number(task_[id], "daynight", 1);
            if (when && when != 1 + night && Number(task_[id], "trigger_finish_item") == item) return false;
        }
        if (IsActive(quest)) return plays_since_[quest] + 1 >= Number(drop, "global_pass_counter");
        return (!quest && !after) || (after && (after < 10000 ? bag_[after] > 0 : done_.contains(after)));
    }

    void Play(int place, bool night) {
        const auto price =
            Row(Row(params_, "Location", "level_id", place), "Mastery", "mastery_id", Pass(place));
        if (night && bag_[kCandles] < Number(price, "n_candle_cost")) {
            if (bag_[kGold] < 220) return ++idle_plays, Play(place, false);
            bag_[kGold] -= 220;
            bag_[kCandles] += 12;
        }
        const int energy = night ? 0 : Number(price, "d_energy_cost");
        if (const int lacking = energy - static_cast<int>(bag_[kEnergy]); lacking > 0) {
            waited += lacking * kMinutesAnEnergy;
            bag_[kEnergy] += lacking;
        }
        bag_[kEnergy] -= energy;
        if (night) bag_[kCandles] -= Number(price, "n_candle_cost");

        std::vector<pugi::xml_node> wanted;  // of these, a search drops one
        for (const auto drop : Drops(place)) {
            if (!CanDrop(drop, night)) continue;
            if (drop.attribute("probability") && !chance_.Chance(drop.attribute("probability").as_float()))
                continue;
            const int item = Number(drop, "ID");
            if (IsWanted(item)) {
                wanted.push_back(drop);
            } else if (item == kEnergy || item == kExperience) {
                Gain(item, Number(price, item == kEnergy ? "d_reward_energy" : "n_reward_exp"));
            } else {
                Find(drop);
            }
        }
        if (!wanted.empty()) Find(wanted[chance_.Whole(0, static_cast<int>(wanted.size()))]);
        Gain(kGold, Number(price, night ? "n_reward_gold" : "d_reward_gold"));
        if (night) Gain(kEnergy, Number(price, "n_reward_energy"));
        if (!night) Gain(kExperience, Number(price, "d_reward_exp"));
        for (const int id : active_) ++plays_since_[id];
        ++wins_[place];
        ++plays;
        minutes += kMinutesAPlay;
        bag_[kEnergy] = std::max<long>(bag_[kEnergy], std::min<long>(bag_[kEnergy] + 1, MaxEnergy()));
    }

    bool IsWanted(int item) {
        for (const int id : active_) {
            for (const auto find : task_[id].children("ItemFind")) {
                if (Number(find, "ID") == item && bag_[item] < Number(find, "count")) return true;
            }
        }
        return false;
    }

    void Find(pugi::xml_node drop) {
        const int item = Number(drop, "ID");
        Gain(item, Number(drop, "count"));
        if (places_.select_node(("//ONCEITEM[@ID=" + std::to_string(item) + "]").c_str())) once_.insert(item);
    }

    void Gain(pugi::xml_node rewards) {
        for (const auto reward : rewards.children("ItemReward"))
            Gain(Number(reward, "ID"), Number(reward, "count"));
    }
    void Gain(int item, int count) {
        const int before = Level();
        bag_[item] += count;
        for (int level = before + 1; level <= Level(); ++level) {
            const auto row = Row(levels_, "LEVEL", "ID", level);
            bag_[kGold] += Number(row, "gold_coins");
            bag_[kEnergy] = std::max<long>(bag_[kEnergy], MaxEnergy());
        }
    }

    int Level() {
        int level = 1;
        for (const auto row : levels_.child("Data").children("LEVEL")) {
            if (bag_[kExperience] < Number(row, "exp_points")) break;
            ++level;
        }
        return level;
    }
    int MaxEnergy() { return Number(Row(levels_, "LEVEL", "ID", Level()), "max_energy"); }

    int Pass(int place) {
        int pass = 1, plays = wins_[place];
        const auto rows = Row(params_, "Location", "level_id", place);
        for (const auto row : rows.children("Mastery")) {
            if (plays < Number(row, "d_count2play")) break;
            plays -= Number(row, "d_count2play");
            ++pass;
        }
        return std::min(pass, 9);
    }

    bool IsActive(int id) const { return std::find(active_.begin(), active_.end(), id) != active_.end(); }

    // Some talks are given by the game itself when their moment comes; they stand beside the line.
    bool HasWayIn(int id) const {
        for (const auto row : rows_) {
            if (Number(row, "ID") == id &&
                (row.attribute("trigger_start_after_quest") || row.attribute("trigger_start_level"))) {
                return true;
            }
        }
        return id == kOpening || task_.contains(id / 10);
    }

    static pugi::xml_node Row(pugi::xml_node table, const char* element, const char* key, int id) {
        if (table.type() == pugi::node_document) table = table.first_child();
        while (table.type() == pugi::node_comment) table = table.next_sibling();
        return table.find_child([&](pugi::xml_node row) {
            return row.name() == std::string_view(element) && Number(row, key) == id;
        });
    }

    pugi::xml_document tasks_ = Table("Tasks/tasks_data"), places_ = Table("HO/ho_data"),
                       params_ = Table("HO/ho_params"), unlock_ = Table("HO/ho_unlock"),
                       collections_ = Table("ItemData/itemdata_collections"),
                       hunts_ = Table("Hunt/hunt_data"), levels_ = Table("ExpLevel/explevel_data"),
                       start_ = Table("General/general_data");
    std::vector<pugi::xml_node> rows_;
    std::map<int, pugi::xml_node> task_, place_, maker_;

    std::map<int, long> bag_;
    std::vector<int> active_;
    std::set<int> done_, once_, open_ = {1};
    std::map<int, int> wins_, plays_since_;
    bool waits_for_door_ = false, main_road_only_;
    RandomSource chance_{13};
};

}  // namespace

TEST(QuestLine, EveryQuestCanBeDone) {
    Player player(false);
    while (player.Step() && player.plays < 1000) {
    }
    EXPECT_EQ(player.Unfinished(), "");
    EXPECT_LT(player.idle_plays, player.plays / 10) << "doors and candles cost more than the story pays";
}

TEST(QuestLine, TheMainRoadNeedsNoDetours) {
    Player player(true);
    while (player.Step() && player.plays < 1000) {
    }
    EXPECT_LT(player.idle_plays, player.plays / 10) << "doors and candles cost more than the main road pays";
}
