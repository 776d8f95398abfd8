// Finishes work on a building sooner: with hourglasses from the bag, or at once for sparks.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class Building;
class D_ListBox;

class BuildUpgradeAddTimeFrame : public FormBase, public Refreshable {
public:
    BuildUpgradeAddTimeFrame() : FormBase("BuildUpgradeAddTime.xml") {}
    static BuildUpgradeAddTimeFrame* Instance() { return single<BuildUpgradeAddTimeFrame>(); }

    void ShowBuilding(Building* building);
    void ShowFor(const ScreenTarget& target) override;
    void Reflash(int32_t building);  // called when a building has changed
    void ReflashItem();              // lists the hourglasses again
    void Refresh() override { Reflash(m_building); }
    void Update(float seconds);  // called once a second
    void Close(bool animated = false) override;
    // Called when an hourglass was used.
    void Server_RespSpeedBuildItem(int32_t building);
    static int GetSpeedItemNum();  // how many hourglasses the player has

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    Building* building() const;    // null if the player doesn't have the building any more
    Building* nextAtWork() const;  // the next building with work; null if there is no other
    void showGain(int minutes);    // lets the time that was saved rise to the countdown
    void _useClick(D_Control* button);
    void _finishClick(D_Control*);
    void _nextClick(D_Control*);

    uint16_t m_used = 0;     // the last hourglass used, until its effect is shown; 0: none
    int32_t m_building = 0;  // id of the building that is shown
    D_ListBox* m_items = nullptr;
};
