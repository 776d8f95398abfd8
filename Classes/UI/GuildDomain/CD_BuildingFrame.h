// Shows a building of the guild's hill: its values, or what its next level changes and costs.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Town/BuildingViews.h"

class Building;

class CD_BuildingFrame : public FormBase, public Refreshable {
public:
    CD_BuildingFrame() : FormBase("cd_building.xml") {}
    static CD_BuildingFrame* Instance() { return single<CD_BuildingFrame>(); }

    enum Page { ItsValues, WithNextLevel };
    void Show(const Building* building, Page page);
    void ShowFor(const ScreenTarget& target) override;  // `target.tab` is a `Page`
    void Reflash(int32_t building);                     // updates the window if it shows this building
    void Refresh() override { Reflash(m_building); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    const Building* building() const;  // null if it no longer exists
    void _updateDetailInfo(const Building& building);
    void _updateUpgradeButton(const Building& building);
    // For the hall, lists how many buildings of each kind it allows.
    void _updateBottomBuildingList(const Building& building);
    void _clickUpgradeEvt();

    BuildingWindow m_window;
    int32_t m_building = 0;
    bool m_showsNextLevel = false;
};
