// The window of the races and their guardians: which guardian is awake, what he gives, his heroes, and
// upgrades.
#pragma once

#include <array>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/HeroCamps/CampPanels.h"

struct T_HeroCamp;
struct T_HeroCampLvlInfo;

class HeroCampFrame : public FormBase, public Refreshable {
public:
    HeroCampFrame() : FormBase("HeroCamp.xml") {}
    static HeroCampFrame* Instance() { return single<HeroCampFrame>(); }

    // Opens the camp whose id is the target's `id`; 0: the list of camps.
    void ShowFor(const ScreenTarget& target) override;
    void _setCurHeroCampId(uint16_t camp);
    void DoReqUpgrade(bool credits);  // `credits`: sparks replace missing coins or dew
    void Refresh() override;
    void Server_RespProtectorUpgrade();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    enum E_HeroCampFrameTab { NoTab = 0, ListTab = 1, InfoTab = 2, HeroesTab = 3, UpgradeTab = 4 };

    const T_HeroCamp* camp() const;
    int level() const;
    const T_HeroCampLvlInfo* shownLevel() const;  // the first level if the guardian isn't awake yet
    bool isLast() const;

    void ChangeTab(E_HeroCampFrameTab tab);
    void _updateCampList();
    void _updateInfo();
    void _updateHeroList();
    void _updateUpGrade();
    void showPanel(CampPanel panel);
    void turn(int step);
    void wake(uint16_t camp) const;
    void goUpgrade();     // wakes a guardian who sleeps; else opens the page of upgrades, if he has any left
    void checkUpgrade();  // upgrades the guardian, or tells the player that something is missing

    E_HeroCampFrameTab m_tab = NoTab;
    uint16_t m_camp = 1;
    CampPanel m_panel = CampStrength;
    RequestLock m_lock{[this] { Refresh(); }, RequestLock::Pays};
    TabStrip m_tabs;
    CampPanels m_panels;
};
