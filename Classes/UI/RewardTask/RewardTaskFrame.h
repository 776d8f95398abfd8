// The window of the Notice Board: up to ten small tasks with their rewards, and rewards of the board itself
// for finishing many of them.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/Countdown.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

struct ExtBattleTask;
struct T_RewardTaskCompleteInfo;
struct T_RewardTaskInfo;

class RewardTaskFrame : public FormBase, public Refreshable {
public:
    RewardTaskFrame() : FormBase("RewardTask.xml") {}
    static RewardTaskFrame* Instance() { return single<RewardTaskFrame>(); }

    // If the player has no board yet, shows only a message.
    void Show() override;
    void Refresh() override { RefreshAllMatter(); }
    // Called when the player taps the board in his town, or uses a shortcut to it. During the pause between
    // two boards, offers the next board instead of opening.
    void ShowFor(const ScreenTarget&) override { OnMapBulletinBoardClick(); }
    void OnMapBulletinBoardClick();
    void RefreshAllMatter();  // shows everything again; during the pause, closes the window

    // Called when the player has agreed to the price. Both send the request, and show the task's reward.
    void DoQuickFinishTask(uint16_t task);
    void DoDonateResource(uint16_t task);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void offerNextBoard();  // offers the next board for sparks, during the pause
    void showTask(D_Canvas* cell, const ExtBattleTask& task);
    // Shows the battle power that opens the place; `place`: from 0.
    void showClosed(D_Canvas* cell, int place);
    void showMilestones();  // shows the rewards of the board itself
    void showSelected();
    // `row`: the task's row in the tables; null: the tables lack this newer task.
    void showButtons(const ExtBattleTask& task, const T_RewardTaskInfo* row);
    void _taskClick(size_t place);
    void _goClick(D_Control*);         // leads to where the task is done, or offers to give what it takes
    void _finishClick(D_Control*);     // finishes the task at once, for sparks or a Done Stamp
    void _getClick(D_Control*);        // collects the task's reward
    void _milestoneClick(D_Control*);  // collects the rewards of the board itself
    // Asks whether the player gives the coins, dew or keepsakes that the task takes.
    void askToDonate(const T_RewardTaskInfo& row, const ExtBattleTask& task);
    void onTimeOver();  // closes the window, and says that the board was taken down

    uint16_t m_selected = 0;             // id of the chosen task; 0: none
    D_Canvas* m_info = nullptr;          // shows the chosen task
    std::vector<D_Canvas*> m_cells;      // the tasks' cells, by place
    Countdown m_left;                    // time until the board is over
    Effects m_getGlow, m_milestoneGlow;  // glows on the buttons that collect rewards
};

// Returns the rewards of a task as they are shown, at most two.
std::vector<Goods> rewardsOf(const T_RewardTaskInfo& task);
// Returns the reward for finishing the whole board before its time is over.
Goods rewardForTimeLeft(const T_RewardTaskCompleteInfo& board);
