// Shows the reward that the player has got for his guild's flame.
#pragma once

#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/UI/Guild/GuildPopFrame.h"

class FlameRewardFrame : public GuildPopFrame {
public:
    FlameRewardFrame() : GuildPopFrame("FlameReward.xml") {}
    static FlameRewardFrame* Instance() { return single<FlameRewardFrame>(); }

    // `caller`: the window to return to, or null.
    void Show(const MSG_RESP_FLAME_REWARD& reward, FormBase* caller);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    MSG_RESP_FLAME_REWARD m_reward{};
};
