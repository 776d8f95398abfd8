// What the flame has paid.
#pragma once

#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/UI/Base/FormBase.h"

class FlameRewardFrame : public FormBase {
public:
    FlameRewardFrame() : FormBase("FlameReward.xml") {}
    static FlameRewardFrame* Instance() { return single<FlameRewardFrame>(); }

    void Show(const MSG_RESP_FLAME_REWARD& reward);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;
    MSG_RESP_FLAME_REWARD m_reward{};
};
