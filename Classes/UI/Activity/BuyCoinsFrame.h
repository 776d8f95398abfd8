// Sells coins for the slot machine, which cost sparks.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountStepper.h"

class BuyCoinsFrame : public BaseFrame {
public:
    BuyCoinsFrame() : BaseFrame("BuyCoins.xml") { m_bCenter = true; }
    static BuyCoinsFrame* Instance() { return single<BuyCoinsFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    int price() const;     // of the chosen number of coins, in sparks
    CountStepper m_count;  // the number of coins
};
