// The questions and news of the uncharted lands: the way down, the same floor again, and how a season goes.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"

class UNC_AlertFrame : public FormBase {
public:
    UNC_AlertFrame() : FormBase("UNC_Alert.xml") {}
    static UNC_AlertFrame* Instance() { return single<UNC_AlertFrame>(); }

    enum E_UNC_AlertFrameTab { NextFloor = 1, FloorReset = 2, SeasonReward = 3, SeasonStatus = 4 };
    void Show(E_UNC_AlertFrameTab tab);
    // Once a second.
    void Update();
    // What the season has brought is taken, not closed.
    bool holdsBackKey() const { return IsShow() && m_tab == SeasonReward; }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;
    bool isOfSeason() const { return m_tab >= SeasonReward; }
    void showReset();
    void accept();
    void reset();
    void leave();

    E_UNC_AlertFrameTab m_tab = NextFloor;
    LayoutPosition m_acceptAt;
};
