// Kinds of tasks, which follow from their ids, and the ids of tasks that several rules need.
#pragma once

namespace GameCoreData {

// Somebody says something, and that was it.
constexpr bool IsDialogue(int task_id) { return task_id >= 100000000 && task_id <= 199999999; }

// Quests have a briefing and a reward.
constexpr bool IsQuest(int task_id) { return task_id >= 200000000 && task_id <= 299999999; }

// A line in the briefing of a quest, whose number is that of the quest with one more digit.
constexpr bool IsStep(int task_id) { return task_id > 999999999; }

// Other players, and where they meet.
constexpr bool IsAboutOthers(int task_id) { return task_id >= 210041001 && task_id <= 210041010; }

constexpr bool HasIcon(int task_id) { return !IsDialogue(task_id) && !IsStep(task_id); }  // beside the map

namespace TaskID {

inline constexpr int kFirstQuest = 201001007;  // the second guide comes with its end
inline constexpr int kDecree = 201001009;      // the player reads it in a window of its own
inline constexpr int kNoBeginner = 201001014;  // from then on the device sends reminders
inline constexpr int kAuctionInvites = 101000001, kAuctionSold = 101000002;  // what the auctioneer says
inline constexpr int kCrown = 208001002, kFeather = 208001003;               // the first choice of a faction
inline constexpr int kFindCoins = 210001001;                                 // that were buried by the way
inline constexpr int kEatSomething = 210002001;
inline constexpr int kFirstBreaches = 210008001, kDailyBreaches = 210008002;  // done when the ground is whole
inline constexpr int kFirstIllness = 110008001;                               // of a place
inline constexpr int kFindKey = 210010002;                                    // that a neighbour has
inline constexpr int kFirstNight = 210014002;
inline constexpr int kToDaylight = 291001028;     // back up from the first night
inline constexpr int kInviteFriends = 210041007;  // only other players can help with it
inline constexpr int kKnowsBoosters = 210042003;  // those of the briefing, with these two steps:
inline constexpr int kChooseBooster = 2100420031, kUseBooster = 2100420032;
// One for each faction: its keeper wants badges for the key to its home.
inline constexpr int kBringBadges[] = {2000481702, 2000481722, 2000481742,
                                       2000481762, 2000481782, 2000481802};
// Something new that searches have from then on.
inline constexpr int kPairs = 222222221, kOutlines = 222222222, kAnomalies = 222222223;

}  // namespace TaskID

}  // namespace GameCoreData
