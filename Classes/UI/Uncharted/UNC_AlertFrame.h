// Questions and news of the uncharted lands: whether to go to the next floor or to reset this one, the
// rewards of a season, and whether a season runs.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"

class UNC_AlertFrame : public FormBase {
public:
    UNC_AlertFrame() : FormBase("UNC_Alert.xml") {}
    static UNC_AlertFrame* Instance() { return single<UNC_AlertFrame>(); }

    enum E_UNC_AlertFrameTab { NextFloor = 1, FloorReset = 2, RewardOfSeason = 3, SeasonStatus = 4 };
    void Show(E_UNC_AlertFrameTab tab);
    // Called once a second. Updates the text about why the lands are closed, and whether the ranking can be
    // opened.
    void Update();
    // While a season's rewards are shown, the back key does nothing.
    bool holdsBackKey() const { return IsShow() && m_tab == RewardOfSeason; }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;  // private, since the window needs a tab
    bool isAboutSeason() const { return m_tab == RewardOfSeason || m_tab == SeasonStatus; }
    void showReward();
    void showReset();
    void accept();
    void reset();
    void goHomeIfClosed();

    E_UNC_AlertFrameTab m_tab = NextFloor;
    LayoutPosition m_okPlace;  // place of the OK button while the ranking's button isn't beside it
};
