// Shows the rewards of a guild battle, or those that the player collects from the Notice Board.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/FormBase.h"

struct MSG_RESP_CONSORTIA_BATTLE_REWARD;
struct T_RewardTaskCompleteInfo;

class RewardAlertFrame : public FormBase {
public:
    RewardAlertFrame() : FormBase("RewardAlert.xml") {}
    static RewardAlertFrame* Instance() { return single<RewardAlertFrame>(); }

    // Shows the reward of a task, or of the board itself. `task`: the id of the task or of the board.
    void goShow(uint16_t task);
    // Shows the ribbons and receipts of a guild battle.
    void ShowCBReward(const MSG_RESP_CONSORTIA_BATTLE_REWARD& record);
    bool isForTask() const { return IsShow() && m_task; }  // false for a guild battle

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;
    void chooseBoardReward(const T_RewardTaskCompleteInfo& board);
    // Whether the player can hold the rewards. If he can't, shows what is full.
    bool hasRoom() const;
    void collect();
    enum Ending { Collected, Declined };
    void back(Ending ending);  // shows the screen from which the window was opened

    uint16_t m_task = 0;     // the task whose reward is shown; 0: the reward of a guild battle is shown
    bool m_forTime = false;  // the reward for finishing the board early is shown
    bool m_last = false;     // the board has no further reward
    uint32_t m_title = 0, m_words = 0;  // ids of texts
    std::vector<Goods> m_rewards;
};
