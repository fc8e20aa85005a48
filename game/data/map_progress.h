// What the map remembers from run to run, as plain values. The map's features keep it up to date and build
// their objects from it after a load; everybody may read it here. It is saved with the player's progress.
//
// Clock times are seconds on the game clock, days are its day numbers.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "game/data/item_lists.h"

namespace GameCoreData {

struct t_hunt_kind_data {
    int kind = 0;
    bool first_time = true;  // the next one comes to the first place, later ones anywhere
    int place_id = -1;       // from 0; -1: it is not on the map
    double time_last_reward = 0;
    std::vector<int> lstRewardItem;  // what it offers now, as positions in its kind's list of rewards
};

struct t_breach_kind_data {
    int place_id = -1;  // 0 to 11
};

// An icon of the task panel, and what the panel is doing.
struct t_taskanime_item {
    int task_id = 0;
    bool removed = false;
};
enum class HUDTaskIconCMD { NONE, REMOVE, SHIFT_UP, PLAYTRAILER, PLAYTRAILERDLG, ADD, SWITCH };

// The window that lets the player choose between two factions' tasks. item_id 0: it is closed.
struct t_loading_wnd_faction_choice {
    int item_id = 0, task_id1 = 0, task_id2 = 0;
};

// An offer for money that the player accepted. What it contains is due when the store reports the payment.
struct t_accepted_deal {
    std::string offer;  // its JSON text
    std::string placement, category;
};

struct MapProgress {
    // Places: 0 closed, 1 ready to unlock, 2 open.
    std::array<int, 64> LocationOpened{0, 2, 1};
    int StateOf(int location_id) const {  // of any id that a table may have
        const bool is_place = location_id >= 0 && location_id < static_cast<int>(LocationOpened.size());
        return is_place ? LocationOpened[static_cast<size_t>(location_id)] : 0;
    }
    int ScheduleMapLocRandomID = 0;                      // above 0: the story wants some place to fall ill
    int ConvertItem1742into = 0;                         // the item that is given in place of item 1742
    std::map<int, std::vector<int>> dicHOMemoryItemSet;  // things found before, by location, latest first
    std::map<int, std::set<int>> dicHOPreviousItemSet;   // and those of the last play

    // Where the player last looked: the camera's centre and zoom.
    float MapCenterX = 600, MapCenterY = -170, MapScale = 1;

    // Energy and adverts.
    double NextEnergyUpTime = 120;   // seconds until the next unit
    double LastSystemTimeValue = 0;  // when the map last ran; 0: never
    double AdsLastTimeUsed = 0;
    int AdsLastDayUsed = 0;
    int AdsCurDayAvailableCount = 4;

    // Rewards on their way to the player. One leaves the list when it is paid, not before.
    std::vector<t_ho_inv_item> MapFlyingItem;

    // Purchases for money. The store tells of an order until it is consumed: what was credited is not
    // credited again.
    std::vector<std::string> CreditedOrders;
    std::map<std::string, t_accepted_deal> AcceptedDeals;  // by the store's product, until they are credited

    // Tasks that wait: to be given, for plays, for their start trailer, to be finished, to fail.
    std::vector<int> lstTaskAddDelayed;
    std::map<int, int> dicTaskAddHODelayed;                     // task id to plays left
    std::vector<std::pair<int, bool>> ConflictDelayedTaskList;  // behind a trailer; no pre-playing
    std::vector<int> lstTaskStartTrailerDelayed;
    std::vector<int> lstTaskAccomplishDelayed;
    std::vector<int> lstTaskFailureDelayed;
    std::vector<int> lstTaskRewardDue;  // finished, but not paid yet
    int StartTask110008001HODelay = 0;  // wins left before the task starts
    int StartTask210008002HODelay = 0;
    std::map<int64_t, int> MiniGameTaskID2PassCnt;  // wins by task id + game id * 256
    std::vector<int> lstProfessionTaskOnceShown;

    // The task panel.
    std::vector<t_taskanime_item> TaskAnimeList;
    HUDTaskIconCMD taskanime_cmd_id = HUDTaskIconCMD::NONE;
    int taskanime_cmd_taskid = 0;
    int taskanime_cmd_off = 0;
    float taskanime_cmd_time = 0;        // seconds left
    bool taskanime_cmd_playsnd = false;  // not saved

    std::set<int> lstTrailerPlaying;  // start them again after a load
    std::vector<int> lstTrailerPlayed;

    // Collections one step from completion, and those of them that the player has still to be told about.
    std::vector<int> CollectionAlmostReadyList;
    std::vector<int> CollectionAlmostReadyDisplayList;

    // Encounters.
    std::vector<t_hunt_kind_data> HuntKind;
    int HuntRewardGivenCount = 0;
    std::vector<t_breach_kind_data> BreachList;
    int BreachLastSpawnDay = 0;
    int EntityLastDayRespawned = 0;
    std::array<int, 4> NightMonster2TrailerID{0, 1004, 1005, 1006};  // by monster, from 1
    std::array<double, 4> NightMonster2LastSuccessTieTime{};
    struct {
        std::vector<std::pair<int, int>> PoisonedKindByLocID;  // location and illness, the first one first
        int ho_counter = 0;                                    // plays towards the next one
        bool scheduled_lock = false;
        int anime_loc_id = 0, anime_mode_id = 0;
        float anime_time = 0;  // seconds until it shows
    } PoisonOnMap;

    // Factions' flags, by faction from 1.
    int FlagPostFlags = 0;  // bits: the post stands
    std::array<double, 7> BtnFlagLastClickTime{};

    // Windows that are due, and the one that was open.
    bool bScheduleWndLevelUp = false;
    bool bScheduleAllowUpdate = false;
    bool bScheduleTreasuryOpen = false;
    bool bScheduleChestDeal = false;  // not saved: a load sets these two
    bool bScheduleFirstMonetizationDeal = false;
    t_loading_wnd_faction_choice LoadWndFactionChoice;
    bool need_create_king_patent = false;
    int KingPatentPrevLevel = 0;
    int MMGStartHODelayed = 0;  // plays towards the marketing mini-game

    // Days of play, tutorials, hard levels in a row.
    int TempFirstStartDay = 0, TempLastStartDay = 0;
    int HOTutorialFlags = 0;
    bool NewsLetterTaken = false;
    int blast_fail_level_id = 0, blast_fail_seq_id = 0;
    int m3_fail_level_id = 0, m3_fail_seq_id = 0;

    // For the platform.
    std::map<int, std::string>
        dicLogTutorStepCompleteDelayed;  // reports of tutorial steps held back, by step
    std::string logging_cur_lang_code;   // the language of the last save
    std::string QORN_IngameDataPayload;  // kept for the social hub
    float ReportIncLevelInTime = 0;      // not saved: seconds until the level is reported
};
inline MapProgress map_progress;

}  // namespace GameCoreData
