// Asks how often the player wants to swap something, and shows what he gives and gets.
#pragma once

#include "Classes/Net/NetCenter/FestivalsMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountStepper.h"

class D_Canvas;

enum class SwapSide { Cost, Reward };
// Shows a cost or a reward of a swap. A cost that the player can't pay is red. A tap on `cell` shows what it
// is, in a pop-up of `frame`.
void showSwapped(D_Canvas* cell, const Goods& goods, SwapSide side, BaseFrame* frame);
// Shows costs, an arrow and rewards in a "base/swap.xml". Returns where they end, measured from the side
// where reading begins.
float showSwap(D_Canvas* canvas, const FestivalExchange& exchange, BaseFrame* frame);

class FestExchangePopFrame : public BaseFrame {
public:
    FestExchangePopFrame();
    static FestExchangePopFrame* Instance() { return single<FestExchangePopFrame>(); }

    void Show(int festival, int exchange);  // by their ids

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    int mostSwaps() const;  // how often the player can make this swap now

    CountStepper m_count;
    int m_festival = 0, m_exchange = 0;  // ids of the festival and the swap
};
