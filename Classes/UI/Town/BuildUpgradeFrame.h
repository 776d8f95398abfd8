// A building's values, and what its next level brings and costs.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class Building;
class D_ListBox;
struct T_BuildLvlInfo;

class BuildUpgradeFrame : public FormBase {
public:
    BuildUpgradeFrame() : FormBase("buildUpgrade.xml") {}
    static BuildUpgradeFrame* Instance() { return single<BuildUpgradeFrame>(); }

    void Show(Building* building, bool upgrade);
    // Tab 1: what the next level brings.
    void ShowFor(const ScreenTarget& target) override;
    // The building has changed.
    void Reflash(int32_t building);
    void Update(float seconds);

protected:
    void _initUI() override;
    void _initData() override;

private:
    using FormBase::Show;
    Building* building() const;  // null once it is gone
    void showValues(const Building& building, const T_BuildLvlInfo& now, const T_BuildLvlInfo* next);
    void showSoldiers(const Building& building);
    void showAllowed(const T_BuildLvlInfo& now, const T_BuildLvlInfo* next);
    void showPrice(const Building& building, const T_BuildLvlInfo& next);
    void _upgradeClick(D_Control*);

    int32_t m_building = 0;
    bool m_upgrade = false;
    D_ListBox *m_values = nullptr, *m_soldiers = nullptr, *m_allowed = nullptr;
};
