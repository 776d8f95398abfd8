// The screen over another player's town, which the player visits: the owner's name, the player's own
// resources, and the button to return home.
#pragma once

#include "Classes/UI/Base/PlayerInfoFrame.h"

class VisitFrame : public PlayerInfoFrame {
public:
    VisitFrame() : PlayerInfoFrame("Visit.xml") {}
    static VisitFrame* Instance() { return single<VisitFrame>(); }

    bool IsNoNeedToStore(int) const override { return true; }  // doesn't open again after another mode

protected:
    void _initUI() override;
    void _initData() override;

private:
    void _btnClick(D_Control*);  // returns home
    void showPraiseButton();     // only in the partner's edition
    void praise();
};
