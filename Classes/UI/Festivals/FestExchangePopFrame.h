// What is given for what, and how often shall it be swapped?
#pragma once

#include "Classes/Net/NetCenter/FestivalsMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountStepper.h"

class D_Canvas;

// A cost is red while it can't be paid.
void showSwapped(D_Canvas* cell, const Goods& goods, bool isReward, BaseFrame* frame);
// The costs, an arrow, and what they bring, in a "base/swap.xml". Where they end, from the side at which one begins to
// read.
float showSwap(D_Canvas* canvas, const FestivalExchange& exchange, BaseFrame* frame);

class FestExchangePopFrame : public BaseFrame {
public:
    FestExchangePopFrame();
    static FestExchangePopFrame* Instance() { return single<FestExchangePopFrame>(); }

    void Show(int festival, int exchange);

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    int most() const;

    CountStepper m_count;
    int m_festival = 0, m_exchange = 0;
};
