// The window of the races (camps) and their guardians: which guardian is awake, what he gives, his heroes,
// and upgrades. A camp's id is the number of its race.
#pragma once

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
    void _setCurHeroCampId(uint16_t camp);  // opens the page of this camp
    void DoReqUpgrade(bool withSparks);     // `withSparks`: sparks replace missing coins or dew
    void Refresh() override;
    void Server_RespProtectorUpgrade();  // called when the server has answered an upgrade

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    enum E_HeroCampFrameTab { NoTab = 0, ListTab = 1, InfoTab = 2, HeroesTab = 3, UpgradeTab = 4 };

    const T_HeroCamp* camp() const;               // the row of `m_camp`
    int level() const;                            // the guardian's level; 0: he isn't awake yet
    const T_HeroCampLvlInfo* shownLevel() const;  // the first level if the guardian isn't awake yet
    bool isLast() const;                          // the guardian has his highest level

    void ChangeTab(E_HeroCampFrameTab tab);
    void _updateCampList();
    void _updateInfo();      // shows the guardian, and what he gives
    void _updateHeroList();  // lists the race's hero families by the valleys from which they come
    void _updateUpGrade();   // shows what the next level changes, and its price
    void showPanel(CampPanel panel);
    void turn(int step);  // shows the next (1) or previous (-1) camp
    void goUpgrade();     // wakes a guardian who sleeps; else opens the page of upgrades, if he has any left
    void checkUpgrade();  // upgrades the guardian, or tells the player that something is missing

    E_HeroCampFrameTab m_tab = NoTab;
    uint16_t m_camp = 1;               // the camp that is shown
    CampPanel m_panel = CampStrength;  // the open panel
    // Locked while an upgrade is requested.
    RequestLock m_lock{[this] { Refresh(); }, RequestLock::Pays};
    TabStrip m_tabs;
    CampPanels m_panels;
};
