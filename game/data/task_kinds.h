// A task's number tells how the player meets it. Those that several rules know by name stand here too.
#pragma once

namespace GameCoreData {

// Somebody says something, and that was it.
constexpr bool IsDialogue(int task_id) { return task_id >= 100000000 && task_id <= 199999999; }

// Quests have a briefing and a reward.
constexpr bool IsQuest(int task_id) { return task_id >= 200000000 && task_id <= 299999999; }

// A line in the briefing of a quest, whose number is that of the quest with one more digit.
constexpr bool IsStep(int task_id) { return task_id > 999999999; }

constexpr bool HasIcon(int task_id) { return !IsDialogue(task_id) && !IsStep(task_id); }  // beside the map

namespace TaskID {

inline constexpr int kDecree = 201001009;                       // the player reads it in a window of its own
inline constexpr int kCrown = 208001002, kFeather = 208001003;  // the first choice of a faction
inline constexpr int kFirstBreaches = 210008001, kDailyBreaches = 210008002;  // done when the ground is whole

}  // namespace TaskID

}  // namespace GameCoreData
