// The Notice Board: ten small tasks, what each pays, and what the board itself pays for many of them.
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

    // Stays shut while there is no board.
    void Show() override;
    void Refresh() override { RefreshAllMatter(); }
    // The board on the hill was tapped: a new one may have to be waited or paid for.
    void ShowFor(const ScreenTarget&) override { OnMapBulletinBoardClick(); }
    void OnMapBulletinBoardClick();
    void RefreshAllMatter();

    // What is paid for.
    void DoQuickFinishTask(uint16_t task);
    void DoDonateResource(uint16_t task);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    bool mayOpen();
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
    void over();

    uint16_t m_selected = 0;
    D_Canvas* m_info = nullptr;
    std::vector<D_Canvas*> m_cells;
    Countdown m_left;
    Effects m_glow, m_milestoneGlow;
};

// What a task pays, in the order in which it is shown.
std::vector<Goods> rewardsOf(const T_RewardTaskInfo& task);
// What the board pays for the time that is left.
Goods rewardForTimeLeft(const T_RewardTaskCompleteInfo& board);
