// The window of a building: its values, its next level with its price, and its skins. BuildUpgradeValues.cpp
// has the page of values.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Heroes/TowerBalls.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/UI/Town/HouseSkinPage.h"

class Building;
class D_ListBox;
struct T_BuildLvlInfo;

class BuildUpgradeFrame : public FormBase, public Refreshable {
public:
    BuildUpgradeFrame() : FormBase("buildUpgrade.xml") {}
    static BuildUpgradeFrame* Instance() { return single<BuildUpgradeFrame>(); }

    enum Mode { Information, Upgrade };  // `Upgrade`: with the next level and its price
    void Show(Building* building, Mode mode);
    // `target.tab` is a `Mode`.
    void ShowFor(const ScreenTarget& target) override;
    // Shows a building's skin, also for a building that the player doesn't have. If this opens the window,
    // its back button leads to the manual of heroes and skins.
    void ShowByBuildSkinInfo(const T_BuildSkinInfo& skin);
    // Shows a kind of building for team defence, and the price of its next level.
    void ShowGuardKind(uint16_t kind);
    // Called when the level of a kind for team defence has changed.
    void ReflashByBaseId(uint16_t kind);
    // Called when a building has changed.
    void Reflash(int32_t building);
    void ReflashBuildSkin();  // called when the player's skins have changed
    void Refresh() override { m_tab == TabSkins ? ReflashBuildSkin() : Reflash(m_building); }
    // Called after each step of a building's production.
    void RefreshHeld(const Building* house);
    void Update(float seconds);  // called once a second

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    enum Tab { TabValues = 1, TabSkins = 2, TabSkinLevels = 3 };
    // What heroes and skins add to a building's values; not in percent.
    struct Bonus {
        int life = 0, range = 0, attack = 0;
    };

    using FormBase::Show;
    Building* building() const;  // null if the player doesn't have it
    void openValues(const Building& house, Mode mode);
    std::string skinsTitle(Tab tab) const;
    void setTab(Tab tab);
    void back();

    // --- The page of values
    // `now` is the row of the building's level, `next` that of the next level; null if the next level isn't
    // shown.
    void showBuilding();
    static std::string heldOf(const Building& building, const T_BuildLvlInfo& now);
    void showValues(const Building& building, const T_BuildLvlInfo& now, const T_BuildLvlInfo* next);
    void showSoldiers(const Building& building, const T_BuildLvlInfo& now, const T_BuildLvlInfo* next);
    void showAllowed(int nextLevel, const T_BuildLvlInfo& now, const T_BuildLvlInfo* next);
    void showHeroes(const Building& building);
    void showGoblin(const Building& building);
    void showGuardPrice(const Building& kind);
    void teachGuard();  // requests the next level of the kind for team defence
    void showPrice(const Building& building, const T_BuildLvlInfo& next);
    Bonus bonusOf(const Building& building, const T_BuildLvlInfo& now) const;
    const T_BuildLvlInfo* nextLevel() const;  // of the building that is shown
    void goToMissing();
    void _upgradeClick(D_Control*);

    int32_t m_building = 0;  // the building's id; 0: the player doesn't have the building
    uint16_t m_kind = 0;
    bool m_upgrade = false,    // the next level is shown, with its price
        m_fromManual = false,  // the back button leads to the manual
        m_guardKind = false;   // for team defence: shows the kind `m_kind`, not `m_building`
    Tab m_tab = TabValues;
    D_ListBox *m_values = nullptr, *m_soldiers = nullptr, *m_allowed = nullptr;
    BuildingWindow m_window;
    TowerBalls m_balls;
    HouseSkinPage m_skins;
};
