// How often shall it be swapped?
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountStepper.h"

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
