// The window of the Notice Board: up to ten small tasks with their rewards, and rewards of the board itself
// for finishing many of them.
#pragma once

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
    void RefreshAllMatter();

    // Called when the player has agreed to the price.
    void DoQuickFinishTask(uint16_t task);
    void DoDonateResource(uint16_t task);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void offerNextBoard();
    void showTask(D_Canvas* cell, const ExtBattleTask& task);
    void showClosed(D_Canvas* cell, int place);
    void showMilestones();
    void showSelected();
    void showButtons(const ExtBattleTask* task, const T_RewardTaskInfo* row);
    void _taskClick(size_t place);
    void _goClick(D_Control*);
    void _finishClick(D_Control*);
    void _getClick(D_Control*);
    void _milestoneClick(D_Control*);
    void donate(const T_RewardTaskInfo& row, const ExtBattleTask& task);
    void over();  // called when the board's time is over

    uint16_t m_selected = 0;
    D_Canvas* m_info = nullptr;
    std::vector<D_Canvas*> m_cells;
    Countdown m_left;
    Effects m_glow, m_milestoneGlow;
};

// Returns the rewards of a task as they are shown, at most two.
std::vector<Goods> rewardsOf(const T_RewardTaskInfo& task);
// Returns the reward for finishing the whole board before its time is over.
Goods rewardForTimeLeft(const T_RewardTaskCompleteInfo& board);
