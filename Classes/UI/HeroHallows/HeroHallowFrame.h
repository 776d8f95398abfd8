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
    // Called with the server's answers. `equipment` and `hallow` are explained in HeroHallows.h.
    void RespHallowLevelUp(uint8_t equipment);
    void RefusedLevelUp() { m_upgrade.release(); }
    void RespHallowUnlock(uint8_t hallow);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    // `ListTab` shows all relics; the others are tabs of the relic that the player has chosen there.
    enum E_HallowFrameTab { ListTab = 0, CarriersTab = 1, UpgradeTab = 2 };
    enum Look { Unlocked, Locked, OnHeroes };  // `OnHeroes`: as `Unlocked`, with another background
    // A relic in the list. Locked ones are shown with their first level.
    struct Entry {
        uint8_t equipment = 0;
        bool owned = false, ready = false;  // ready: can be unlocked now
    };
    static constexpr int Holes = 6;  // cells for the heroes who carry a relic

    void ChangeTab(E_HallowFrameTab tab);  // sends the chosen carriers first, if they have changed
    void showTab();

    // --- The list of relics
    void _initHallowData();  // fills `m_entries`
    void _showMainCanvas();  // lists `m_entries`
    void _refreshHallowLstItem(int index);
    // Shows a relic's picture, name and skill; if `level` is null, shows no relic.
    void _initHallowEqptCanvas(D_Canvas* canvas, const HallowEquipment* level, Look look);
    void _adjustHoldCanvas(D_Canvas* row, int holes) const;  // centres the first `holes` cells
    // Shows a hero in a cell, or an empty cell if `hero` is null. `usable`: false for cells above the number
    // of heroes who can carry the relic.
    static void _initHeroCanvas(D_Canvas* hole, const Hero* hero, bool usable = true);

    // --- The carriers of the shown relic
    int shownIndex() const;  // index of the shown relic in `m_entries`; -1: none
    bool isOwned(int index) const;
    int mostCarriers() const;
    void showOther(int step);  // shows the relic that is `step` further in the list, if the player owns it
    void _showSiteCanvas();    // shows the relic, its carriers, and heroes who could carry it
    void showCandidates();
    void loadCarriers();
    void _requestHallowEquip();         // sends the carriers if they were changed
    void _siteBtnClick(uint32_t hero);  // adds a carrier
    void _unSiteBtnClick(size_t hole);  // removes a carrier
    void filterClick();
    // The awakened purple heroes among those that the player prefers.
    std::vector<const Hero*> preferred() const;

    // --- Upgrading the shown relic
    void _showUpgradeCanvas();
    void upgradeLockChanged();

    E_HallowFrameTab m_tab = ListTab;
    bool m_preferredOnly = false;  // whether only the heroes that the player prefers are offered as carriers
    uint8_t m_equipment = 0;       // the relic that is shown
    RequestLock m_upgrade{[this] { upgradeLockChanged(); }, RequestLock::Pays};
    std::vector<Entry> m_entries;
    std::vector<uint32_t> m_carriers;      // ids of the heroes who are chosen to carry the relic
    std::vector<uint32_t> m_sentCarriers;  // `m_carriers` as it was loaded or sent last
    D_ListBox* m_list = nullptr;
    TabStrip m_tabs;   // `CarriersTab` and `UpgradeTab`
    Effects m_glow;    // glow behind unlocked relics
    Effects m_unlock;  // effect on buttons that unlock a relic
    Effects m_news;    // effect on a relic that was unlocked or upgraded
};
