// The controls over the guild's hill: the guild and its wealth, the player's buffs, and the buttons of the
// selected building.
#pragma once

#include <vector>

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountingLabel.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Common/MapAside.h"

class Building;

class CD_MainFrame : public BaseFrame, public HeadUpDisplay, public Refreshable {
public:
    CD_MainFrame() : BaseFrame("cd_main.xml") {}
    static CD_MainFrame* Instance() { return single<CD_MainFrame>(); }
    RecoverOrder GetFrameRecoverOrder() const override { return MainScreensFirst; }

    void Show() override;
    void Close(bool animated = false) override;
    void Refresh() override;                     // shows the guild's record again
    void Update();                               // once a second
    void RefreshTipBtn(bool animated) override;  // shows the buttons of the selected building
    void ResetControl() override;                // hides these buttons
    void SetShopNum(int count);                  // the number on the button for new buildings
    bool IsRefreshTipBtnShow() const { return !m_shownButtons.empty(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    // The buttons for a selected building.
    enum E_CD_BtnFuncType {
        BtnInfo = 1,
        BtnUpgrade = 2,
        BtnSpeed = 3,
        BtnSelectRow = 4,
        BtnRotateRow = 5,
        BtnHall = 6,
        BtnMagicLab = 7,
        BtnActivity = 8,
        BtnWelfare = 9,
        BtnHeroRoom = 10,
        BtnHeroGet = 11,
        BtnHeroSite = 12,
        BtnShop = 13,
    };
    struct Button;
    static const Button buttons[];

    void showGuild();
    void showBuffs();
    void showInvitations();                // shows how many invitations and messages wait
    void UpdateConSelfWealth(int wealth);  // shows the player's pledges
    void showTitle(const Building& building);
    std::vector<E_CD_BtnFuncType> buttonsFor(const Building& building);
    // Adds the button that upgrades the building or finishes its work, and writes the price on it.
    void addWorkButton(const Building& building, std::vector<E_CD_BtnFuncType>& shown);
    bool isShown(E_CD_BtnFuncType button) const;
    void showSpeedCost(const Building& building);
    std::vector<D_Control*> shownControls() const;
    void hideButtons();
    void dropButtons();  // lets the buttons fall down one after the other, and then hides them
    void click(E_CD_BtnFuncType button);
    void upgradeRow();  // upgrades the selected row of walls

    std::vector<E_CD_BtnFuncType> m_shownButtons;  // the buttons that are shown, from left to right
    MapAside m_aside;
    int m_shopNum = 0;  // the number on the button for new buildings
    CountingLabel m_ownWealth;
    Effects m_bannerGlow, m_speedGlow;
    int m_banner = -1;  // the banner that is shown; -1: none yet
};
