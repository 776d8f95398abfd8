// The controls over the Sand Table: the player's level, stamina and ink, his three line-ups, and buttons for
// the chosen field. The boss and the pedlar have icons that show how long they stay.
#pragma once

#include <vector>

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountingLabel.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/SandTable/LineupTabs.h"

class SandTableField;

class STMainFrame : public BaseFrame, public HeadUpDisplay {
public:
    STMainFrame() : BaseFrame("stmain.xml") {}
    static STMainFrame* Instance() { return single<STMainFrame>(); }
    RecoverOrder GetFrameRecoverOrder() const override { return MainScreensFirst; }

    void Show() override;
    void Close(bool animated = false) override;

    // Updates the buttons for the chosen field.
    void RefreshTipBtn(bool animated) override;
    void ResetControl() override;
    // Shows level, stamina and ink.
    void UpdateSTInfo();
    void UpdatePlayerInfoData(int type, bool animated);
    void RefreshHeroTeamNum();
    // Shows when the stamina grows next, and how long the boss and the pedlar stay.
    void Update();
    void RefreshBoss();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_ST_BtnFuncType { NoBtn, BtnInfo, BtnMove, BtnCollect, BtnAttack, BtnUpgrade, BtnFunction = 9 };
    struct Button;
    static const Button buttons[];

    // These two return the buttons for a field, and show on them what the path and the upgrade cost. `here`:
    // the hero is on the field.
    std::vector<E_ST_BtnFuncType> choose(const SandTableField& field);
    std::vector<E_ST_BtnFuncType> chooseForInk(const SandTableField& field, bool here);
    void showSteps(int steps, bool tooFar);
    void nameFunction(const SandTableField& field);  // sets picture and text of `BtnFunction`
    void click(E_ST_BtnFuncType button);
    void useFunction(const SandTableField& field);
    std::vector<D_Control*> controls(const std::vector<E_ST_BtnFuncType>& kinds) const;
    void layGround(bool named);
    void hideButtons(bool animated);

    void showProgress();
    void goBack();

    std::vector<E_ST_BtnFuncType> m_shown;
    int m_steps = 0;            // steps to the chosen field
    int m_exp = -1;             // the experience that was shown last; -1: none
    LayoutPosition m_gainFrom;  // where gained experience begins to rise
    LineupTabs m_teams;
    CountingLabel m_blue, m_red;
};
