// The briefing of a quest: the character who gives it, its steps and its rewards. The same window thanks the
// player when the quest is done.
//
//   wnd_task.cpp          opening, buttons, tutorials
//   wnd_task_widgets.cpp  layout and widgets
//   briefing_frame.h      the frame, whose height follows the text
#pragma once

#include <string>
#include <string_view>

#include "game/data/ids/task_kinds.h"
#include "game/data/story/tasks.h"
#include "game/map/map_zoom.h"
#include "game/windows/quests/reading.h"
#include "game/windows/window.h"

class WndTask : public Window {
public:
    void WndOpen(int task_id, bool accomplished, bool debug_mode);

    void BtnExplore();
    void BtnTake();
    void BtnUse();
    void BtnReturn();
    void BtnUrl();
    void BtnBack();  // a tap outside the window
    void BtnClose() override;
    void BtnIconGoal(int index);
    void BtnIconReward(int index);
    void BtnIconRandom(int index) { Explain(index, "WNDTASK_GOAL_RANDOM"); }
    void BtnIconGameMode(int index);
    void BtnExpandCompress() {}  // does nothing: the frame always shows the whole text
    void BtnCheatComplete();
    void CheatClose();  // doesn't show the end of the quest next

private:
    // Ids of the quests about friends.
    enum Friends {
        kInvite = GameCoreData::TaskID::kInviteFriends,
        kGifts = GameCoreData::TaskID::kSendGifts,
        kRequests = GameCoreData::TaskID::kAskFriends,
        kChat = GameCoreData::TaskID::kWriteToFriend
    };

    static MapZoom& Map() { return *GameCoreData::GetMapZoom(); }

    const GameCoreData::t_invitem* Goal(int index) const;
    int ShownReward(const GameCoreData::t_restaskreward_item& reward) const;
    void ReportRead() const;
    void Explain(int index, std::string_view term);
    Routine Teach();
    void OnShown() override;
    void OnClosed() override;

    // ---- Widgets
    void UpdateWidgets() override;
    void ShowSteps();
    void ShowGoals() const;
    std::string_view GoalTitle() const;
    std::string GoalNumber(const GameCoreData::t_invitem& item) const;
    void ShowRewards() const;
    void ShowButtons() const;
    bool IsReadyToUse() const;

    const GameCoreData::t_restaskitem* task_ = nullptr;
    bool accomplished_ = false, debug_mode_ = false, all_steps_done_ = false;
    std::string special_goal_;
    int surprise_ = 0;  // replaces the surprise key (1742) among the shown rewards
    RunningRoutine lesson_;
    Reading reading_;

    const FormObject portrait_{*this, "Char/Offset/image"}, name_{*this, "Char/Offset/name"};
    const FormObject faction_{*this, "Char/Offset/faction"}, faction_glow_{*this, "Char/Offset/faction_glow"};
    const FormObject faction_name_{*this, "Char/Offset/faction/text_faction"};
    const FormObject title_{*this, "Window/Offset/main/title"}, dialog_{*this, "Window/Offset/dialog"};
    const FormObject words_{*this, "Window/Offset/dialog/mask/text"};
    const FormObject summary_{*this, "Window/Offset/summary"};
    const FormObject steps_{*this, "Window/Offset/mission_list"}, goals_{*this, "Window/Offset/summary/goal"};
    const FormObject goal_title_{*this, "Window/Offset/summary/goal/name"};
    const FormObject special_{*this, "Window/Offset/summary/goal/special_text"};
    const FormObject stamp_{*this, "Window/Offset/summary/accomplished"};
    const FormObject rewards_{*this, "Window/Offset/summary/reward"};
    const FormObject down_{*this, "Window/Offset/main/frame/down"},
        close_{*this, "Window/Offset/button_close"};
    const FormObject cheat_{*this, "Window/Offset/main/BtnCheatComplete"};
};
