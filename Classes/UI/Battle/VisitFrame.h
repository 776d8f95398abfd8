// Over somebody else's town, while the player looks around there: whose it is, what the player has, and the
// way home.
#pragma once

#include "Classes/UI/Base/PlayerInfoFrame.h"

class VisitFrame : public PlayerInfoFrame {
public:
    VisitFrame() : PlayerInfoFrame("Visit.xml") {}
    static VisitFrame* Instance() { return single<VisitFrame>(); }

    bool IsNoNeedToStore(int) const override { return true; }

protected:
    void _initUI() override;
    void _initData() override;

private:
    void _btnClick(D_Control*);
    void showPraise(int praise);
    void praise();
};
