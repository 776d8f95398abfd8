// Shows the reward that the flame has paid.
#pragma once

#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/UI/Guild/GuildPopFrame.h"

class FlameRewardFrame : public GuildPopFrame {
public:
    FlameRewardFrame() : GuildPopFrame("FlameReward.xml") {}
    static FlameRewardFrame* Instance() { return single<FlameRewardFrame>(); }

    void Show(const MSG_RESP_FLAME_REWARD& reward, FormBase* caller);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    MSG_RESP_FLAME_REWARD m_reward{};
};
