// The window in which the player swaps items, mostly paint, for a skin of his town.
#pragma once

#include "Classes/UI/Base/FormBase.h"

// For how long the player gets the skin, which decides its price: `SkinPrice` or `SkinTimes`.
enum E_BuySkinFrameType { BuySkinForGood = 1, BuySkinForDays = 2 };

class BuySkinFrame : public FormBase {
public:
    BuySkinFrame() : FormBase("BuySkin.xml") {}
    static BuySkinFrame* Instance() { return single<BuySkinFrame>(); }

    // Opens the window, unless the player has the skin for good.
    void Show(int skin, E_BuySkinFrameType kind);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;
    int m_skin = 0;
    E_BuySkinFrameType m_kind = BuySkinForGood;
};
