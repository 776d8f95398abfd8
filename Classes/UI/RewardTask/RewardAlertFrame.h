// Shows the rewards of a guild battle, or those that the player collects from the Notice Board.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/FormBase.h"

struct MSG_RESP_CONSORTIA_BATTLE_REWARD;

class RewardAlertFrame : public FormBase {
public:
    RewardAlertFrame() : FormBase("RewardAlert.xml") {}
    static RewardAlertFrame* Instance() { return single<RewardAlertFrame>(); }

    void goShow(uint16_t task);
    // Shows the ribbons and receipts of a guild battle.
    void ShowCBReward(const MSG_RESP_CONSORTIA_BATTLE_REWARD& record);
    bool isForTask() const { return IsShow() && m_task; }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;
    bool fits() const;
    void collect();
    void back(bool collected);

    uint16_t m_task = 0;  // the task whose reward is shown; 0: the reward of a guild battle is shown
    // `m_forTime`: the reward for finishing early. `m_last`: the board has no further reward.
    bool m_forTime = false, m_last = false;
    uint32_t m_title = 0, m_name = 0;
    std::vector<Goods> m_rewards;
};
