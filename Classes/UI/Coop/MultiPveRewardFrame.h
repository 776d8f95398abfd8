// Lists what the golden chest of a battle of two players can contain.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/FormBase.h"

class MultiPveRewardFrame : public FormBase {
public:
    MultiPveRewardFrame() : FormBase("MultiPveReward.xml") {}
    static MultiPveRewardFrame* Instance() { return single<MultiPveRewardFrame>(); }

    // What the plain chest can contain, for the pop-up that a tap on this chest opens. The amounts are 0.
    static std::vector<Goods> plainRewards();

protected:
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;
};
