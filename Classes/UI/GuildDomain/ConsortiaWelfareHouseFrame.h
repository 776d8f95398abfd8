// The guild's welfare house: chests for which all members work, gifts that members leave for each other, and
// the daily pay of all members.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/GuildDomain/WelfareChestsPage.h"
#include "Classes/UI/GuildDomain/WelfareGiftsPage.h"
#include "Classes/UI/GuildDomain/WelfarePayPage.h"

// The pages. Players read "gifts" for red packets, and "wages" for the salary.
enum E_ConsortiaWelfareHouseFrameTab { WelfareTabBoxes = 1, WelfareTabRedPackets = 2, WelfareTabSalary = 3 };

class ConsortiaWelfareHouseFrame : public FormBase, public Refreshable {
public:
    ConsortiaWelfareHouseFrame() : FormBase("ConsortiaWelfareHouse.xml") {}
    static ConsortiaWelfareHouseFrame* Instance() { return single<ConsortiaWelfareHouseFrame>(); }

    WelfareChestsPage chests{this};
    WelfareGiftsPage gifts{this};
    WelfarePayPage pay{this};

    // `tab`: an `E_ConsortiaWelfareHouseFrameTab`; 0: the one that is open, or the first.
    void ShowType(int tab);
    void ShowFor(const ScreenTarget& target) override { ShowType(target.tab); }
    void Update(float seconds);  // once a second
    void Refresh() override;

    int tab() const { return m_tab; }  // an `E_ConsortiaWelfareHouseFrameTab`
    // Shows on the tab whether something waits on its page.
    void markTab(E_ConsortiaWelfareHouseFrameTab tab, bool waits);

    // Called when the player has taken something.
    void RespDomainGainWelfare(const MSG_RESP_DOMAIN_GAINWELFARE& m);
    void RespWorldServerDomainInfo();  // called when a chest or gift waits

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void chooseTab(int tab);  // called when the player has tapped the tab
    void ChangeTab(int tab);  // opens the page of this tab
    void updateNews() const;  // removes the town's icon for welfare if nothing waits any more

    TabStrip m_tabs;  // its tabs count from 0, those of `E_ConsortiaWelfareHouseFrameTab` from 1
    int m_tab = 0;    // 0 until `_initData` has chosen one
};

// Writes a duration with its two largest units: 5,000 s are "1h23m". Up to a minute, it writes seconds.
std::string welfareTimeText(int64_t seconds);
