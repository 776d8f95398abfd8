// The controls over the Sand Table: the player's level, stamina and ink, his three line-ups, and buttons for
// the selected field. The boss and the pedlar have icons that show how long they stay.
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

    static constexpr bool Animated = true, AtOnce = false;  // values for `animated`
    // Updates the buttons for the selected field.
    void RefreshTipBtn(bool animated) override;
    void ResetControl() override;  // hides the buttons
    // Shows level, stamina and ink.
    void UpdateSTInfo();
    // Shows the ink. `type`: an `E_UpdatePlayerType`; for other values than ink, nothing changes. If
    // `animated`, the number counts up or down to its new value.
    void UpdatePlayerInfoData(int type, bool animated);
    void RefreshHeroTeamNum();  // highlights the line-up in use
    // Shows when the stamina grows next, and how long the boss and the pedlar stay.
    void Update();
    void RefreshBoss();  // shows the boss's icon while he is there

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void initValues();
    void showProgress();
    void showGain(int experience);
    void goBack();  // returns the hero to the field where he began; its button is hidden at present

    // --- In STMainFrameButtons.cpp: what can be done with the selected field
    enum E_ST_BtnFuncType { BtnInfo, BtnMove, BtnCollect, BtnAttack, BtnUpgrade, BtnFunction };
    struct Button;
    static const Button buttons[];
    void initButtons();
    void nameButtons();
    std::vector<D_Control*> controls(const std::vector<E_ST_BtnFuncType>& kinds) const;
    void layGround(bool hasTitle);  // draws the background of the buttons and their title
    void hideButtons();
    void dropButtons();  // lets the buttons move down, and then hides them

    // These two return the buttons for a field, and show on them what the path and the upgrade cost.
    // `isHere`: the hero is on the field.
    std::vector<E_ST_BtnFuncType> buttonsFor(const SandTableField& field);
    std::vector<E_ST_BtnFuncType> buttonsForInk(const SandTableField& field, bool isHere);
    void showSteps(int steps, bool isTooFar);
    void nameFunction(const SandTableField& field);  // sets picture and text of `BtnFunction`

    void click(E_ST_BtnFuncType button);
    void showInfo(const SandTableField& field);
    void attack(const SandTableField& field);
    void useFunction(const SandTableField& field);

    std::vector<E_ST_BtnFuncType> m_shown;  // buttons for the selected field
    int m_steps = 0;                        // steps to the selected field
    int m_exp = -1;                         // the experience that was shown last; -1: none
    LayoutPosition m_gainFrom;              // where gained experience begins to rise
    LineupTabs m_teams;
    CountingLabel m_blue, m_red;  // the ink of both colours
};
