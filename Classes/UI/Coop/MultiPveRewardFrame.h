// What the chests of a battle for two can hold; the golden one is shown here.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/UI/Base/FormBase.h"

class MultiPveRewardFrame : public FormBase {
public:
    MultiPveRewardFrame() : FormBase("MultiPveReward.xml") {}
    static MultiPveRewardFrame* Instance() { return single<MultiPveRewardFrame>(); }

    static std::vector<Goods> rewards(bool golden);  // else what lies in the plain one

protected:
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;
};
