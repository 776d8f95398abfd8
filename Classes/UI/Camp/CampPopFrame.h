// Small windows for the boss below the Folk Moot: buy a guardian's pep talk, give it back, or take the
// reward for the last season.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class CampPopFrame : public BaseFrame {
public:
    enum E_CampPopFrameTab { BuyBuff = 0, ReturnBuff = 1, RankReward = 2 };

    CampPopFrame();
    static CampPopFrame* Instance() { return single<CampPopFrame>(); }

    // `buff`: the pep talk to buy or to return, by its spell.
    static constexpr int FirstBuff = 0;  // the first pep talk on sale
    void Show(E_CampPopFrameTab tab, int buff = FirstBuff);
    void ShowFor(const ScreenTarget& target) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using BaseFrame::Show;
    void updateBuyBuff();    // shows the page `BuyBuff`
    void updateSoldBuff();   // shows the page `ReturnBuff`
    void updateGetReward();  // shows the page `RankReward`
    void buy();

    E_CampPopFrameTab m_tab = BuyBuff;
    int m_buff = FirstBuff;
};
