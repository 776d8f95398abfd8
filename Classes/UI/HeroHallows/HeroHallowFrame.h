// The window of relics: which the player has, which heroes carry them, and their upgrades.
#pragma once

#include <vector>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"

class D_ListBox;
class Hero;
struct HallowEquipment;
struct T_Hallow;

class HeroHallowFrame : public FormBase, public Refreshable {
public:
    HeroHallowFrame() : FormBase("herohallow.xml") {}
    static HeroHallowFrame* Instance() { return single<HeroHallowFrame>(); }

    void Refresh() override;
    // Each level of a relic has an id of its own, `equipment`.
    void RespHallowLevelUp(uint8_t equipment);
    void RefusedLevelUp() { m_raises.release(); }
    void RespHallowUnlock(uint8_t hallow);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    enum E_HallowFrameTab { ListTab = 0, CarriersTab = 1, UpgradeTab = 2 };
    enum Look { Unlocked, Locked, NextLevel, OnHeroes };
    // A relic in the list. Locked ones are shown with their first level.
    struct Entry {
        uint8_t equipment = 0;
        bool owned = false, ready = false;  // ready: can be unlocked now
    };
    static constexpr int Holes = 6;

    void ChangeTab(E_HallowFrameTab tab);  // sends the chosen carriers first, if they have changed
    void showTab();
    void _initHallowData();
    void _showMainCanvas();
    void _refreshHallowLstItem(int index);
    void _initHallowEqptCanvas(D_Canvas* canvas, const HallowEquipment* level, Look look);
    void _adjustHoldCanvas(D_Canvas* row, int holes) const;
    static void _initHeroCanvas(D_Canvas* hole, const Hero* hero, bool usable);
    void _showSiteCanvas();
    void showCandidates();
    void _showUpgradeCanvas();
    void takeCarriers();
    void _requestHallowEquip();
    void _siteBtnClick(uint32_t hero);
    void _unSiteBtnClick(size_t hole);
    void turn(int step);
    int place() const;  // index of the shown relic in `m_entries`; -1: none
    int room() const;   // how many heroes may carry the relic
    void filterClick();
    std::vector<const Hero*> preferred() const;

    E_HallowFrameTab m_tab = ListTab;
    bool m_preferredOnly = false;
    uint8_t m_equipment = 0;  // the relic that is shown
    RequestLock m_raises{[this] {
                             if (!m_raises.isTaken()) Refresh();
                         },
                         RequestLock::Pays};
    std::vector<Entry> m_entries;
    std::vector<uint32_t> m_opened,  // the relic's carriers before the player changed them
        m_carriers;                  // the carriers that are chosen now
    D_ListBox* m_list = nullptr;
    TabStrip m_tabs;
    Effects m_glow, m_unlock, m_news;
};
