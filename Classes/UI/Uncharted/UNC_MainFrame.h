// The controls over the uncharted lands: stamina, score and floor, the three line-ups, and buttons for the
// selected field.
#pragma once

#include <vector>

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/SandTable/LineupTabs.h"

class UnchartedField;

class UNC_MainFrame : public BaseFrame, public HeadUpDisplay {
public:
    UNC_MainFrame() : BaseFrame("UNC_Main.xml") {}
    static UNC_MainFrame* Instance() { return single<UNC_MainFrame>(); }

    void Show() override;
    void Close(bool animated = false) override;

    void RefreshTipBtn(bool animated) override;  // updates the buttons for the selected field
    void ResetControl() override;                // hides the buttons
    void UpdateInfo();                           // shows stamina, score and floor
    void RefreshHeroTeamNum();                   // shows which line-up is in use
    // Called once a second. Shows how long the score counts. If the season is over, opens a message.
    void Update();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_UNC_BtnFuncType { BtnMove = 2, BtnAttack = 3, BtnExit = 4 };
    struct Button;
    static const Button buttons[];

    void showInfo();
    void chooseButtons(const UnchartedField& field);
    std::vector<D_Control*> controls() const;  // of the buttons that are shown
    void hideButtons(bool animated);
    void highlightButtons();
    void click(E_UNC_BtnFuncType button);

    std::vector<E_UNC_BtnFuncType> m_shown;  // buttons for the selected field
    int m_cost = 0;                          // the stamina that the path to the selected field takes
    LineupTabs m_teams;
    Effects m_rankShine, m_buttonShine;
};
